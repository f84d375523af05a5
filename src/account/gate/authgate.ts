/** The way into the site's accounts, at one address for all of its pages, which load it when somebody signs in. */
export { type AuthPostResult, authPost } from './authpost';
export { keepMark, readMarks } from './marks';
export { solveRange } from './search';
export { sha256, zeroBits } from './sha256';
export { solve, solveInSlices, solveInWorker } from './solve';
export { checkingText, failText, waitText } from './texts';
export { formToken } from './turnstile';
