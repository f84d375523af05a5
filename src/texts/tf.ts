import { createTimeDisplay } from './timedisplay';

// A page script: it runs before the page's modules and serves them all through one global.
globalThis.TF = createTimeDisplay();
