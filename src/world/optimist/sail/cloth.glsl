// Sunlight from behind the face that is looked at, and a little glow always.
float through = max(0.0, dot(-normal, uSunView));
totalEmissiveRadiance += diffuseColor.rgb * uSunTint * (0.12 + 0.55 * through);
