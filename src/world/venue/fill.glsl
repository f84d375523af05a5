// The sky and the water alone would turn a wall that the sun does not reach navy.
totalEmissiveRadiance += diffuseColor.rgb * uFill;
