/*
 * Searches a posted challenge off the page's thread; answers the counter or null.
 */
import { solveRange } from './search';

self.onmessage = ({ data }: MessageEvent<string>) => self.postMessage(solveRange(data));
