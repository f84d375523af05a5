import { readFileSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import { parseSync } from 'vite';
import { filesBelow } from './site/hash';

/** The texts that the pages show through the site's dictionaries, and the places that hide theirs. */
interface Found {
  keys: string[];
  faults: string[];
}

/** Every key that the sources ask the site's dictionaries for. */
export function collectTexts(): Found {
  const files = ['src', 'pages'].flatMap(filesBelow).filter((file) => /(?<!\.test)\.(ts|html)$/.test(file));
  const found = files.map((file) => textsIn(file, readFileSync(file, 'utf8')));
  return {
    keys: [...new Set(found.flatMap(({ keys }) => keys))].sort(byCodePoint),
    faults: found.flatMap(({ faults }) => faults),
  };
}

export function textsIn(file: string, code: string): Found {
  return file.endsWith('.html') ? { keys: markedIn(code), faults: [] } : askedIn(file, code);
}

/** The inner markup of elements with `data-i18n`, and the tooltips of those with `data-i18n-title`. */
function markedIn(markup: string): string[] {
  const inner = markup.matchAll(/<(\w+)(?=[^>]*\sdata-i18n[\s>])[^>]*>(.*?)<\/\1\s*>/gs);
  const titles = markup.matchAll(/<\w+(?=[^>]*\sdata-i18n-title[\s>])[^>]*\stitle="([^"]*)"/g);
  return [...[...inner].map(([, , text]) => text!.trim()), ...[...titles].map(([, text]) => text!)];
}

interface Node {
  type: string;
  start: number;
  [field: string]: unknown;
}

/** What a module gives to the page's `t`, under whatever name it imports it. */
function askedIn(file: string, code: string): Found {
  const { program, module } = parseSync(file, code);
  const name = module.staticImports
    .filter(({ moduleRequest }) => /^(#texts|\.)\/lang$/.test(moduleRequest.value))
    .flatMap(({ entries }) => entries)
    .find(({ importName }) => importName.name === 't')?.localName.value;
  const found: Found = { keys: [], faults: [] };
  if (!name) return found;

  visit(program, (node) => {
    const callee = node.callee as Node | undefined;
    if (node.type !== 'CallExpression' || callee!.name !== name) return;
    const texts = literalsOf((node.arguments as Node[])[0]);
    if (texts) found.keys.push(...texts);
    else found.faults.push(`${file}:${code.slice(0, node.start).split('\n').length}`);
  });
  return found;
}

function visit(value: unknown, see: (node: Node) => void): void {
  if (typeof value !== 'object' || value === null) return;
  if ('type' in value) see(value as Node);
  for (const child of Object.values(value)) visit(child, see);
}

/** The texts that an expression can be, when all of them stand in it. */
function literalsOf(node: Node | undefined): string[] | null {
  if (node?.type === 'Literal' && typeof node.value === 'string') return [node.value];
  if (node?.type === 'TemplateLiteral') {
    const [only, ...more] = node.quasis as { value: { cooked: string } }[];
    return more.length ? null : [only!.value.cooked];
  }
  if (node?.type !== 'ConditionalExpression') return null;
  const branches = [literalsOf(node.consequent as Node), literalsOf(node.alternate as Node)];
  return branches.includes(null) ? null : (branches as string[][]).flat();
}

/** The order of the dictionaries, which is not that of UTF-16: there an emoji comes before "＋". */
export function byCodePoint(a: string, b: string): number {
  return Buffer.compare(Buffer.from(a), Buffer.from(b));
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  const { keys, faults } = collectTexts();
  for (const fault of faults) console.error(`${fault}: this text cannot be collected.`);
  console.log(JSON.stringify(keys, null, 1));
}
