import { SignIn } from '#account/signin';
import type { ReplayPage } from '../page';

declare module '../page' {
  interface ReplayPage {
    /** Who is signed in on this site. */
    signIn: SignIn;
  }
}

export function makeSignIn(page: ReplayPage): void {
  page.signIn = new SignIn(page.viewMode.readOnly);
}
