/*
 * Plays the service, the browser's storage and the window's events for SignIn, to check whom it
 * takes for signed in and when it tells its listeners. Writing to `stored` and dispatching an
 * event on `page` acts as another tab; setting `users` to null cuts the network. Most checks
 * compare `heard`, the ids told to a listener, where undefined stands for a sign-out.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sendSignIn } from './sendsignin';
import { SignIn } from './signin';

/**
 * Has to equal the key that SignIn reads its token from.
 */
const KEY = 'brisvane.utok';
const stored = new Map<string, string>();
/** The user of each token; any other token is refused. Null when the service is out of reach. */
let users: Record<string, unknown> | null;
const page = new EventTarget();
const fetched = vi.fn();

beforeEach(() => {
  stored.clear();
  fetched.mockClear();
  // A number as id and an object as name: SignIn has to turn them into "7" and an empty text.
  users = {
    c: { user_id: 7, role: 'coach', display_name: { surprise: true }, email: 'c@x' },
    s: { user_id: 's' },
  };
  vi.stubGlobal('location', new URL('https://club.example/3dnew/'));
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  });
  // Bound to `page`, because SignIn calls it as a method of the global object.
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('fetch', async (address: string, { headers }: { headers: Record<string, string> }) => {
    fetched(address);
    if (!users) throw new TypeError('Failed to fetch');
    const user = users[headers.Authorization?.slice('Bearer '.length) ?? ''];
    return Response.json(user ?? {}, { status: user ? 200 : 401 });
  });
});
afterEach(() => vi.unstubAllGlobals());

async function signedInAs(token: string) {
  stored.set(KEY, token);
  const signIn = new SignIn();
  await signIn.whoami();
  const heard: (string | undefined)[] = [];
  signIn.onChange((user) => heard.push(user?.user_id));
  return { signIn, heard };
}

test('the page follows who signs in and out in other tabs', async () => {
  const { signIn, heard } = await signedInAs('c');
  expect(signIn.user).toMatchObject({ user_id: '7', display_name: '', email: 'c@x' });
  // The second "s" is the token already known, so nobody hears of it. The empty one signs out.
  for (const token of ['s', 's', '']) {
    stored.set(KEY, token);
    page.dispatchEvent(new Event('storage'));
    await signIn.whoami();
  }
  expect(heard).toEqual(['s', undefined]);
});

test('a stranger signs in', async () => {
  const { signIn, heard } = await signedInAs('');
  await signIn.signedIn('s');
  expect([signIn.user?.user_id, heard]).toEqual(['s', ['s']]);
});

test('a sign-in ends when the service refuses it, not when the network does', async () => {
  const { signIn, heard } = await signedInAs('c');
  users = null;
  expect(await signIn.askAgain()).toMatchObject({ user_id: '7' });
  // Now each token gets a 401, which ends the sign-in; the failed fetch before it left the user in
  // place.
  users = {};
  expect(await signIn.askAgain()).toBeNull();
  expect(heard).toEqual([undefined]);
});

// SignIn doesn't listen for "nothing said", so in that case only its own repeated tries can find
// the user.
test.each(['online', 'nothing said'])(
  'a page opened without a network learns who is signed in once there is one: %s',
  async (event) => {
    const known = users;
    users = null;
    const { signIn, heard } = await signedInAs('c');
    expect(signIn.user).toBeNull();
    users = known;
    page.dispatchEvent(new Event(event));
    await vi.waitFor(() => expect(heard).toEqual(['7']), 3000);
  },
);

test('a new sign-in waits for a network to say whose it is', async () => {
  const known = users;
  const { signIn, heard } = await signedInAs('');
  users = null;
  const inDoubt = vi.fn();
  // Not awaited here: it can't resolve before the network is back, further down.
  const taken = signIn.signedIn('s', inDoubt);
  await vi.waitFor(() => expect(inDoubt).toHaveBeenCalled(), 3000);
  // The token is stored at once, while the user stays null until the service has named one.
  expect([signIn.token(), signIn.user]).toEqual(['s', null]);
  users = known;
  page.dispatchEvent(new Event('online'));
  await taken;
  expect([signIn.user?.user_id, heard]).toEqual(['s', ['s']]);
});

test('no password goes to a server that a link names', async () => {
  const href = 'https://club.example/3dnew/?api=https://stranger.example';
  vi.stubGlobal('location', new URL(href));
  // It has to fail before anything is sent, so the untouched `fetched` matters as much as the
  // error.
  await expect(sendSignIn('/v1/auth/login', { password: 'x' }, () => {})).rejects.toThrow('sign-in failed');
  expect(fetched).not.toHaveBeenCalled();
});
