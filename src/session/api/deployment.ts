/** Where the deployment lives; fixed when the pages are built. */
export const SERVICE = {
  /** Pages on this domain, or below it, talk to `apiOrigin`. */
  webDomain: String(import.meta.env?.VITE_WEB_DOMAIN || 'ventrello.example'),
  /** Without a trailing slash. */
  apiOrigin: String(import.meta.env?.VITE_API_ORIGIN || 'https://api.ventrello.example'),
};
