/** The page's own path, for addresses on this very host: a path that begins with two slashes would name another one. */
export function pagePath(): string {
  return location.pathname.replace(/^\/+/, '/');
}
