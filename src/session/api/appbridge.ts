/** What the Android app offers the pages it shows; each call may be missing in an older app. */
interface AppBridge {
  userToken?(): unknown;
  replayToken?(sessionId: string): unknown;
}

/** The app's sign-in token; empty outside the app or signed out. */
export function appToken(): string {
  return ask((bridge) => bridge.userToken?.());
}

/** The app's read-only token for a session its phone sailed in; empty when it has none. */
export function appReplayToken(sid: string | null | undefined): string {
  return sid ? ask((bridge) => bridge.replayToken?.(String(sid))) : '';
}

function ask(question: (bridge: AppBridge) => unknown): string {
  try {
    const bridge = (globalThis as { BrisvaneApp?: AppBridge }).BrisvaneApp;
    return String((bridge && question(bridge)) || '');
  } catch {
    return '';
  }
}
