/*
 * Runs sign-in, lockout and access codes against a running test service, through its HTTP answers
 * and its stored state. One service and its clock serve all the tests, so tallies of tries carry
 * over from one to the next. That is why the tests that guess passwords use different accounts:
 * coach in one, admin in the other.
 */
import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestService } from '../../tests/service';

let service: TestService;
beforeAll(async () => {
  service = await TestService.start();
});
afterAll(() => service.stop());

const login = (who: string, password: string, more: object = {}) =>
  service.ask('POST', '/auth/login', { body: { email: `${who}@ventrello.example`, password, ...more } });

/**
 * Counts up from 0 until the digest has enough leading zero bits. The third field of the challenge
 * says how many: 14 gives a ceiling of 2 ** 18, and a 32-bit number below that starts with 14
 * zeros.
 */
function solve(challenge: string): string {
  const ceiling = 2 ** (32 - Number(challenge.split('.')[2]));
  const isSolved = (i: number) =>
    createHash('sha256').update(`${challenge}:${i}`).digest().readUInt32BE() < ceiling;
  let counter = 0;
  while (!isSolved(counter)) counter++;
  return `${challenge}.${counter}`;
}

/** Tries a password as a page does, solving what it is asked to. */
async function tryWith(who: string, password: string, more: object = {}) {
  // A 428 is thrown before the try is counted, so asking first without a solution uses up none of
  // the tries.
  const answer = await login(who, password, more);
  return answer.status === 428
    ? login(who, password, { ...more, pow: solve(answer.body.challenge) })
    : answer;
}

test('no secret is kept, and signing out ends the token', async () => {
  const token = await service.signIn('sailor');
  // Reads what reached the disk, not what the service answers.
  const kept = await readFile(`${service.storeDir}/state.json`, 'utf8');
  expect(kept).not.toContain(token);
  expect(kept).not.toContain('first-leg');
  expect(await service.read('/auth/whoami', { as: token })).toMatchObject({ role: 'sailor' });
  await service.ask('POST', '/auth/logout', { as: token });
  expect((await service.ask('GET', '/auth/whoami', { as: token })).status).toBe(401);
});

test('guesses cost work, then time; a device that was signed in before is not locked out', async () => {
  // Signing in properly also clears the coach's tally, so the guesses below start from zero.
  const { device_mark } = (await login('coach', 'fair-winds')).body;
  expect(device_mark).toMatch(/^d1\.[0-9a-f]{20}\.\d{9,11}\.[\w-]{22}$/);

  expect((await login('coach', 'a')).status).toBe(401);
  expect((await login('coach', 'b')).status).toBe(401);
  const { status, body } = await login('coach', 'c');
  expect([status, body.code]).toEqual([428, 'challenge_required']);
  expect(body.challenge).toMatch(/^a1\.[0-9a-f]{16}\.\d{1,2}\.\d{9,11}\.[\w-]{22}$/);
  // This solved try is the third to be judged. The two 428s that follow leave the tally at three,
  // `d` makes it four, and `e` makes it five, which locks the name.
  const pow = solve(body.challenge);
  expect((await login('coach', 'c', { pow })).status).toBe(401);
  // A solution is good for one try, and one of another's making for none.
  expect((await login('coach', 'd', { pow })).status).toBe(428);
  expect((await login('coach', 'd', { pow: solve(body.challenge.replace(/..$/, 'xx')) })).status).toBe(428);
  expect((await tryWith('coach', 'd')).status).toBe(401);
  expect((await tryWith('coach', 'e')).status).toBe(401);

  expect(await login('coach', 'fair-winds')).toMatchObject({ status: 429, body: { retry_after: 60 } });
  // With a broken signature the mark is ignored, and the try falls under the locked tally that has
  // no mark.
  const forged = device_mark.replace(/..$/, 'xx');
  expect((await login('coach', 'fair-winds', { device_marks: [forged] })).status).toBe(429);
  expect((await login('coach', 'fair-winds', { device_marks: [device_mark] })).status).toBe(200);
  // The lock of 60 s has run out, but the five tries still stand, so the right password needs a
  // solved challenge too.
  service.now += 61_000;
  expect((await tryWith('coach', 'fair-winds')).status).toBe(200);
});

test('guesses sent side by side are counted like any others', async () => {
  const { challenge } = (await Promise.all(['a', 'b', 'c'].map((word) => login('admin', word))))
    .map(({ body }) => body)
    .find((body) => body.challenge);
  // All twenty carry the same solution. The first to be counted spends it and is judged; the
  // others get a 428.
  const pow = solve(challenge);
  const answers = await Promise.all(Array.from({ length: 20 }, (_, i) => login('admin', `${i}`, { pow })));
  expect(answers.filter(({ status }) => status === 401)).toHaveLength(1);
});

test('an access code signs in once, even when it is sent twice at once', async () => {
  const claim = () => service.ask('POST', '/auth/claim', { body: { code: 'FIRSTLEG' } });
  const answers = await Promise.all([claim(), claim()]);
  // Either request may win, hence the sorting. Both find the account, but only one gets to enter
  // the code as used.
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 401]);
  const { token } = answers.find(({ status }) => status === 200)!.body;
  expect(await service.read('/auth/whoami', { as: token })).toMatchObject({ display_name: 'Sample Sailor' });
});
