// The light that comes through the cloth is the sky's: none is left at night.
#if NUM_HEMI_LIGHTS > 0
  vec3 daylight = hemisphereLights[0].skyColor;
  totalEmissiveRadiance *= min(1.0, max(daylight.r, max(daylight.g, daylight.b)) / FULL_DAYLIGHT);
#endif
