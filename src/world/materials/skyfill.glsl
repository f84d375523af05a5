// The light of sky and water is blue, and alone it would turn whatever lies in the shade navy. So some white is added.
#if NUM_HEMI_LIGHTS > 0
  vec3 skyLight = hemisphereLights[0].skyColor;
  totalEmissiveRadiance += diffuseColor.rgb * SKY_FILL * max(skyLight.r, max(skyLight.g, skyLight.b));
#endif
