/** The oldest browsers that the pages run on: those of the phones that a sailing club's children inherit. iPhones 6s
 *  and 7 end with iOS 15, the first with WebGL2; Android 6 ends with Chrome 106. The build brings newer syntax down
 *  to them, but leaves newer built-in functions alone: `tsconfig.json` and `tests/phones.test.ts` keep those out. */
export const OLDEST_BROWSERS = ['ios15.6', 'chrome106'];
