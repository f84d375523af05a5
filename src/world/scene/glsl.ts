import catspaws from './glsl/catspaws.glsl?raw';
import sunglow from './glsl/sunglow.glsl?raw';
import swell from './glsl/swell.glsl?raw';
import windlanes from './glsl/windlanes.glsl?raw';

/** Shader pieces that several materials share, by the name they are included under. */
const PIECES: Record<string, string> = { catspaws, sunglow, swell, windlanes };

/** A shader's text with `#include <name>` replaced by our pieces; the renderer resolves its own names. */
export function glsl(source: string): string {
  return source.replace(/^[ \t]*#include +<(\w+)>/gm, (line, name: string) => PIECES[name] ?? line);
}
