const PATH = '/race/ws';
/** A relay on this device, for tests: a link must not send players to a stranger's. */
const LOCAL = /^ws:\/\/(127\.0\.0\.1|localhost)(:\d{1,5})?(\/[a-z/]*)?$/;

export function relayUrl({
  protocol,
  host,
  search,
}: Pick<Location, 'protocol' | 'host' | 'search'> = location) {
  const named = new URLSearchParams(search).get('relay') ?? '';
  if (LOCAL.test(named)) return named.includes(PATH) ? named : named.replace(/\/$/, '') + PATH;
  return `${protocol === 'http:' ? 'ws' : 'wss'}://${host}${PATH}`;
}
