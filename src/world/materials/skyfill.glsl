// Water and sky light alone turn what the sun does not reach navy; light scattered all around is white.
#if NUM_HEMI_LIGHTS > 0
  vec3 skyLight = hemisphereLights[0].skyColor;
  totalEmissiveRadiance += diffuseColor.rgb * SKY_FILL * max(skyLight.r, max(skyLight.g, skyLight.b));
#endif
