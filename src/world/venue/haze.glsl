// Far land takes on the sky behind it, as the water does: a plain fog colour would show as a line there. A
// mountain reaches above the glow along the horizon.
vec3 hazeRay = inverseTransformDirection(-vViewPosition, viewMatrix);
vec3 haze = addSunGlow(uFogColor, normalize(vec3(hazeRay.x, max(1e-4, hazeRay.y), hazeRay.z)));
gl_FragColor.rgb = mix(gl_FragColor.rgb, haze, smoothstep(uFogNear, uFogFar, length(vViewPosition)));
