/*
 * Prints race seconds, and race seconds per real second, for three classes.
 */
import { sailHeat } from './sail';
for (const cls of ['optimist','ilca','platu'] as const) { const r=sailHeat({seed:1,cls,venue:'trakai',wind:6,level:'hard',fmt:'full'}); console.log(cls,r.raceS|0,(r.raceS/r.realS)|0); }
