// The light of sky and water is blue, and alone it would turn a wall in the shade navy. So some white is added.
totalEmissiveRadiance += diffuseColor.rgb * uFill;
