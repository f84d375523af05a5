/*
 * Drives the replay in a real browser and checks how clips and the replay's clock follow each
 * other through playing, pausing, seeking, closing, slow loading and failure. openReplay opens a
 * page five minutes ahead of the clip, seek moves the replay to a second counted from START, and
 * the other helpers wait in the page for frames or a condition, or read where both sides stand.
 * Faults ordered at the site are deleted after each test, so that none reaches the next one.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, test, vi } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();
afterEach(async () => {
  await fetch(`${site.url}v1/_faults`, { method: 'DELETE' });
});

/** The first frame of the sample session's clip of the start. */
const START = Date.UTC(2026, 6, 11, 15, 27, 54);
/** As far as picture and replay may be apart, seconds. */
const IN_STEP = 0.15;

/**
 * The given fields come last, so a match among them would replace 'start.mp4'.
 */
const order = (fault: object) =>
  fetch(`${site.url}v1/_faults`, { method: 'POST', body: JSON.stringify({ match: 'start.mp4', ...fault }) });

/**
 * Checked every 50 ms and not with each frame, so slow drawing doesn't hold it up. The condition
 * runs in the page and can't use variables of the test.
 */
const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });

/** A replay long before the clip, without the picture: drawn in software, it would leave the video no time. */
async function openReplay(prepare?: (page: Page) => Promise<unknown>) {
  const { page, problems } = await newPage(browser, { viewport: { width: 700, height: 600 } });
  // Routes, window size and stored values must be in place before the page loads.
  await prepare?.(page);
  await page.goto(`${site.url}3dnew/?session=trakai-race&t=${START - 300_000}`);
  await becomes(page, () => document.querySelector('#vchip:not([hidden])'));
  // Three.js brings world matrices up to date as part of drawing. Without this line things in the
  // scene could keep old places once nothing is drawn.
  await page.evaluate(() => {
    __replayhub.view.render = () => __replayhub.view.scene.updateMatrixWorld();
  });
  return { page, problems };
}

/**
 * Second 0 is the clip's first frame and negative seconds lie before it: -60 leads to 15:26:54.
 */
const seek = (page: Page, second: number) =>
  page.evaluate((t) => __replayhub.timeline.seekTo(t), START + second * 1000);

/**
 * Goes by the replay's own counter: called at frame 100, it returns once the counter has reached
 * 103.
 */
const nextFrames = (page: Page, count = 3) =>
  page.evaluate(async (frames) => {
    const { stats } = __replayhub;
    const until = stats.frames + frames;
    while (stats.frames < until) await new Promise(requestAnimationFrame);
  }, count);

/**
 * A video that still loads may also be unpaused, so it must get past 1.5 s as well. This proves
 * something only when the clip was entered before that, as with second 0 or 1.
 */
const plays = (page: Page) =>
  becomes(page, () => {
    const { paused, currentTime } = document.querySelector('video')!;
    return !paused && currentTime > 1.5;
  });

/** The greatest gap between the picture shown and the replay over a second and a half, in seconds. */
const widestGap = (page: Page) =>
  page.evaluate(async (start) => {
    const video = document.querySelector('video')!;
    const ends = performance.now() + 1500;
    let widest = 0;
    while (performance.now() < ends) {
      await new Promise(requestAnimationFrame);
      // Both sides are seconds since the clip's start: a clock 2,100 ms past START and a video at
      // 2.0 are 0.1 apart.
      widest = Math.max(widest, Math.abs((__replayhub.clock.t - start) / 1000 - video.currentTime));
    }
    return widest;
  }, START);

const stands = (page: Page) =>
  page.evaluate((start) => {
    const { currentTime, paused } = document.querySelector('video')!;
    const { t, playing } = __replayhub.clock;
    // Whole seconds forgive small differences: 6.98 and 7.02 both count as 7.
    return { clip: Math.round(currentTime), replay: Math.round((t - start) / 1000), paused, playing };
  }, START);

test('a clip and the replay keep step, whichever of them the viewer handles', async () => {
  const { page, problems } = await openReplay();
  await seek(page, 1);
  await plays(page);
  expect(await widestGap(page)).toBeLessThan(IN_STEP);

  // First the video is handled and the clock has to follow; from the seek to second 3 on it is the
  // other way round.
  await page.evaluate(() => document.querySelector('video')!.pause());
  await becomes(page, () => !__replayhub.clock.playing);
  await page.evaluate(() => {
    document.querySelector('video')!.currentTime = 7;
  });
  await becomes(page, () => !document.querySelector('video')!.seeking);
  // Polled, because the side that follows may settle a little after the one that was moved.
  await expect.poll(() => stands(page)).toEqual({ clip: 7, replay: 7, paused: true, playing: false });
  await seek(page, 3);
  await expect.poll(() => stands(page)).toEqual({ clip: 3, replay: 3, paused: true, playing: false });
  await page.locator('#play').click();
  await becomes(page, () => !document.querySelector('video')!.paused);

  // Closed by the viewer, it stays so until the replay comes into the clip anew.
  const player = page.locator('#vpanel');
  await page.keyboard.press('Escape');
  // isVisible answers at once, so the page first gets some frames in which it could open the
  // player again.
  await nextFrames(page);
  expect(await player.isVisible()).toBe(false);
  await seek(page, -60);
  await nextFrames(page);
  await seek(page, 2);
  await player.waitFor();
  await seek(page, -60);
  await player.waitFor({ state: 'hidden' });
  expect(problems).toEqual([]);
});

test('a clip waits for an open sheet, and once closed no other of the same moment takes its place', async () => {
  const { page } = await openReplay((blank) =>
    blank.route(/\/videos$/, async (route) => {
      const response = await route.fetch();
      const list = await response.json();
      const clip = list.videos.find(({ id }: { id: string }) => id === 'start');
      // The copy starts 4 s later and is as long, 10 s. Second 5 therefore lies in both clips, and
      // second 12 only in the copy.
      list.videos.push({ ...clip, id: 'later', t0_ms: clip.t0_ms + 4000 });
      await route.fulfill({ response, json: list });
    }),
  );
  const player = page.locator('#vpanel');
  await page.evaluate(() => {
    // Paused, so that the replay stays at the seconds sought below while the sheet is open.
    __replayhub.timeline.userPause();
    __replayhub.components.tell('boatOpened', 'coach-1');
  });
  await seek(page, 3);
  await nextFrames(page);
  expect(await player.isVisible()).toBe(false);
  // This Escape goes to the sheet, and the clip that waited then opens. The next one closes the
  // player.
  await page.keyboard.press('Escape');
  await player.waitFor();
  // The clip on show plays to its end, though another has begun.
  await seek(page, 5);
  await nextFrames(page);
  await page.keyboard.press('Escape');
  await nextFrames(page);
  expect(await player.isVisible()).toBe(false);
  // Past the end of the first clip but inside the later one. That one was already running when the
  // player was closed at second 5, so it stays shut as well.
  await seek(page, 12);
  await nextFrames(page);
  expect(await player.isVisible()).toBe(false);
  await seek(page, -60);
  await nextFrames(page);
  // Having left both clips, the replay now enters the later one anew, and the player opens for it.
  await seek(page, 12);
  await player.waitFor();
});

test('a clip chosen from the list takes its place, and plays however long the page takes to draw', async () => {
  const { page, problems } = await openReplay();
  await page.locator('#vchip').click();
  const watch = page.locator('#vman').getByRole('button', { name: 'Watch' }).first();
  await watch.evaluate((button) => {
    const until = performance.now() + 3000;
    __replayhub.view.render = () => {
      // Each draw blocks the page for 700 ms, but none beyond the three seconds: one that begins
      // at 2,800 ms ends at 3,000, and later ones end at once.
      const drawn = performance.now() + 700;
      while (performance.now() < Math.min(drawn, until));
    };
    // Clicked in the same call, so that the slow drawing is in force before the clip begins to
    // open.
    (button as HTMLElement).click();
  });
  await page.locator('#vman').waitFor({ state: 'hidden' });
  await plays(page);
  expect(await page.evaluate(() => __replayhub.clock.playing)).toBe(true);
  expect(problems).toEqual([]);
});

test('a tap on a camera opens its clip, in the picture and on the map', async () => {
  const { page, problems } = await openReplay();
  const player = page.locator('#vpanel');
  // The camera is there before its clip, and the player doesn't open by itself yet.
  const t = START - 1000;
  await page.evaluate((moment) => {
    // The clock is held still, so that the camera doesn't move away between being found and being
    // clicked.
    Object.assign(__replayhub.clock, { t: moment, playing: false, userPaused: true });
    __replayhub.setMyBoat('ltu-812');
    __replayhub.cams.set('orbit', 'coach-1');
  }, t);
  await nextFrames(page);
  await page.evaluate(() => {
    __replayhub.cams.orbit.dist = 12;
  });
  // The answers come as a list of lists, which flat makes into one. Exactly one target must be
  // there, since the code below takes the first.
  await becomes(page, () => __replayhub.components.tell('pickTargets').flat().length === 1);
  await nextFrames(page, 30);
  const inPicture = await page.evaluate(() => {
    const { view, components } = __replayhub;
    const [camera] = components.tell('pickTargets').flat();
    // getWorldPosition writes into the vector it is given, so a clone keeps the camera's own
    // position as it is.
    const { x, y } = camera!.getWorldPosition(camera!.position.clone()).project(view.camera);
    // project gives -1 to 1 with y upwards, while the mouse counts pixels from the top left. In a
    // window of 700 by 600, x 0.2 and y 0.5 become 420 and 150.
    return { x: ((x + 1) / 2) * innerWidth, y: ((1 - y) / 2) * innerHeight };
  });
  await page.mouse.click(inPicture.x, inPicture.y);
  await player.waitFor();
  // The tap opens the player without moving the replay, which still stands a second before the
  // clip.
  expect(await page.evaluate(() => __replayhub.clock.t)).toBe(t);
  await page.keyboard.press('Escape');

  await page.locator('[data-mode="2d"]').click();
  await nextFrames(page, 30);
  const onMap = await page.evaluate(() => {
    const { map2d } = __replayhub;
    // Feels its way over the map in steps of 5 pixels, column by column from the left. The first
    // hit is thus near the left edge of the mark, and x + 5 leads further in.
    for (let x = 0; x < innerWidth; x += 5) {
      for (let y = 0; y < innerHeight; y += 5) if (map2d.videoAt!(x, y)) return { x: x + 5, y };
    }
    return null;
  });
  await page.mouse.move(onMap!.x, onMap!.y);
  await page.locator('#vtip', { hasText: '0:10' }).waitFor();
  await page.mouse.click(onMap!.x, onMap!.y);
  await player.waitFor();
  expect(problems).toEqual([]);
});

test('the replay waits for a clip that loads, and lets go of one that cannot be played', async () => {
  const { page } = await openReplay();
  // Holds for one request only, so it has to be ordered before the seek makes the page ask for the
  // clip.
  await order({ kind: 'stall', ms: 2000, times: 1 });
  await seek(page, 1);
  await becomes(page, () => __replayhub.clock.wait);
  await plays(page);
  expect(await page.evaluate(() => __replayhub.clock.wait)).toBe(false);
  await page.keyboard.press('Escape');
  // Closed before the next fault is ordered, as a late request from this page could use it up.
  await page.context().close();

  // An address that has run out: the list has a new one.
  const second = await openReplay();
  await order({ kind: 'status', status: 403, times: 1 });
  await seek(second.page, 1);
  await plays(second.page);
  await second.page.context().close();

  const third = await openReplay();
  // A hundred times and not once, so that asking anew doesn't help and the player has to give up.
  await order({ kind: 'html', times: 100 });
  await seek(third.page, 1);
  await third.page.getByText("This video can't be played").waitFor();
  const { t } = await third.page.evaluate(() => __replayhub.clock);
  // The clock counts milliseconds: half a second more shows that the replay no longer waits.
  await third.page.waitForFunction((before) => __replayhub.clock.t > before + 500, t, { polling: 50 });
});

test('beside a clip stand the numbers of its boats, as on their cards, until they are folded away', async () => {
  const { page, problems } = await openReplay((blank) => blank.setViewportSize({ width: 700, height: 840 }));
  await seek(page, 3);
  const stats = page.locator('#vstats');
  await stats.waitFor();
  // Standing still, the replay gives both places the same moment to show while they are compared.
  await page.evaluate(() => __replayhub.timeline.userPause());
  await seek(page, 5);
  const name = await stats.locator('header b').textContent();
  await stats.getByRole('button', { name: 'Next boat' }).click();
  await expect.poll(() => stats.locator('header b').textContent()).not.toBe(name);

  const numbers = (within: string) =>
    page.evaluate((selector) => {
      const values = [...document.querySelectorAll(`${selector} dl > div`)].map((cell) => [
        cell.querySelector('dt')!.textContent!.toLowerCase(),
        cell.querySelector('dd')!.textContent,
      ]);
      // The pairs of label and text become an object, with labels in lower case so that their
      // spelling may differ between the two places. Cells other than these four are left out of
      // the comparison.
      const { speed, heading, heel, 'vmg upwind': vmg } = Object.fromEntries(values);
      return { speed, heading, heel, vmg };
    }, within);
  await page.evaluate(() => {
    const shown = document.querySelector('#vstats header b')!.textContent;
    // The panel shows a name but boatOpened takes an id, so the roster is searched for the boat of
    // that name.
    const boat = __replayhub.roster.find(({ id }) => __replayhub.fleet.get(id)?.info.name === shown)!;
    __replayhub.components.tell('boatOpened', boat.id);
  });
  // Tried again until both agree, since the card may fill in later than it opens.
  await vi.waitFor(async () => expect(await numbers('.boatcard')).toEqual(await numbers('#vstats')));
  // Labels found in neither place would be undefined twice and so count as equal. This shows that
  // a number was really read.
  expect((await numbers('#vstats')).speed).toMatch(/^\d+\.\d kn$/);
  await page.keyboard.press('Escape');

  const mapTop = () => page.locator('#gl').evaluate((map) => map.getBoundingClientRect().top);
  const before = await mapTop();
  await page.keyboard.press('i');
  await stats.waitFor({ state: 'hidden' });
  // A smaller top means that the map has grown upwards into the room of the stats.
  expect(await mapTop()).toBeLessThan(before);
  await page.getByRole('button', { name: 'Show the boat stats' }).click();
  await stats.waitFor();
  expect(await mapTop()).toBe(before);
  expect(problems).toEqual([]);
});

test('a coming clip is loaded ahead, once, and plays on in the player', async () => {
  const { page, problems } = await openReplay();
  const asked: string[] = [];
  page.on('request', (request) => {
    // Cuts all up to the last slash and all from the question mark on: videos/start.mp4?k=1
    // becomes start.mp4.
    if (request.url().includes('.mp4')) asked.push(request.url().replace(/.*\/|\?.*/g, ''));
  });
  await seek(page, -8);
  // readyState 4 means that enough has been loaded to play through.
  await becomes(page, () => document.querySelector<HTMLVideoElement>('#vahead video')?.readyState === 4);
  // The handle holds on to this very element, wherever the page moves it.
  const ahead = await page.evaluateHandle(() => document.querySelector('#vahead video')!);
  await seek(page, 0);
  await plays(page);
  // The element loaded ahead must itself have moved into the player, with controls and no second
  // video beside it.
  expect(await ahead.evaluate((video) => video.matches('#vpanel video:only-of-type[controls]'))).toBe(true);
  expect(asked).toEqual(['start.mp4']);
  // Its controls move the replay like any other's.
  await ahead.evaluate((video) => (video as HTMLVideoElement).pause());
  await becomes(page, () => !__replayhub.clock.playing);
  expect(problems).toEqual([]);
  await page.context().close();

  // What could not be loaded ahead is asked for again.
  const second = await openReplay();
  // The one refusal is spent on loading ahead, so the request made on entering the clip gets
  // through.
  await order({ kind: 'status', status: 403, times: 1 });
  await seek(second.page, -8);
  await becomes(second.page, () => !!document.querySelector<HTMLVideoElement>('#vahead video')?.error);
  await seek(second.page, 0);
  await plays(second.page);
});

test('clips and whistles stand on the timeline, and clips on the cards of their boats', async () => {
  const { page, problems } = await openReplay();
  await page.evaluate(() => __replayhub.timeline.userPause());
  const state = () =>
    page.evaluate((start) => {
      const { t, playing } = __replayhub.clock;
      const title = document.querySelector('#vpanel .title')!.textContent;
      // Rounded down, so that second stays 0 throughout the first second of play.
      return { second: Math.floor((t - start) / 1000), playing, title };
    }, START);
  // Where they lie over each other, each has taps of its own.
  await page.locator('#vmarks [data-id="start"].wh').hover();
  await page.locator('#tltip', { hasText: 'Whistle' }).waitFor();
  await page.locator('#vmarks [data-id="start"].wh').click();
  await page.locator('#vpanel').waitFor();
  // The whistle lies 6 s into the clip. Its mark leads there and leaves the replay paused.
  expect(await state()).toMatchObject({ second: 6, playing: false });
  await page.keyboard.press('Escape');
  // Taken close to the mark's left corner, where the clip begins, and not in the middle, where the
  // whistle is nearer.
  await page.locator('#vmarks [data-id="start"]:not(.wh)').hover({ position: { x: 3, y: 3 } });
  await page.locator('#tltip', { hasText: '1 / 3 · Coach · 0:10' }).waitFor();
  await page.locator('#vmarks [data-id="start"]:not(.wh)').click({ position: { x: 3, y: 3 } });
  await plays(page);
  await page.keyboard.press('Escape');

  // A drag that begins on a mark is one of the slider.
  await seek(page, -60);
  await page.evaluate(() => __replayhub.timeline.userPause());
  const mark = (await page.locator('#vmarks [data-id="start"]:not(.wh)').boundingBox())!;
  await page.mouse.move(mark.x + 3, mark.y + 3);
  await page.mouse.down();
  // Goes 57 pixels to the right in three moves, so that the page sees a drag and not a click.
  await page.mouse.move(mark.x + 60, mark.y + 3, { steps: 3 });
  await page.mouse.up();
  expect((await state()).second).toBeGreaterThan(60);
  expect(await page.locator('#vpanel').isVisible()).toBe(false);

  await page.evaluate(() => __replayhub.components.tell('boatOpened', 'coach-1'));
  await page.getByRole('button', { name: '10 s · filmed from this boat' }).first().click();
  await page.locator('#vpanel').waitFor();
  // Unlike the whistle's mark, the button on the card sets the paused replay going, from the
  // clip's start.
  expect(await state()).toMatchObject({ second: 0, playing: true });
  expect(problems).toEqual([]);
});

test('a clip that opens by itself takes neither the keys nor the viewer’s place on the map', async () => {
  const { page, problems } = await openReplay((blank) => blank.setViewportSize({ width: 1000, height: 700 }));
  const focused = () => page.evaluate(() => document.activeElement?.id);
  await page.locator('#vchip').press('Enter');
  // Opened by key, the list takes the focus, and Escape has to hand it back to the button.
  expect(await focused()).toBe('vman');
  await page.keyboard.press('Escape');
  expect(await focused()).toBe('vchip');

  await page.locator('[data-mode="2d"]').click();
  await nextFrames(page, 30);
  await page.evaluate(() => {
    // Moves the map away from where it would stand by itself, so that a lost place shows in the
    // numbers.
    __replayhub.map2d.drag(-90, 60);
    __replayhub.map2d.zoomStep(1);
  });
  const place = () =>
    page.evaluate(() => {
      const { cx, cz, mpp } = __replayhub.map2d;
      // Rounded to a tenth, so that the last traces of a gliding movement don't count as another
      // place.
      return [cx, cz, mpp].map((part) => Math.round(part * 10) / 10);
    });
  await nextFrames(page, 30);
  const chosen = await place();

  // Too fast for a video: the window stays whole.
  const player = page.locator('#vpanel');
  await page.evaluate(() => {
    __replayhub.timeline.userPause();
    __replayhub.clock.speed = 8;
  });
  await seek(page, 3);
  await nextFrames(page);
  expect(await player.isVisible()).toBe(false);
  await page.evaluate(() => {
    __replayhub.clock.speed = 1;
  });
  await player.waitFor();

  await player.getByRole('button', { name: 'Float the video' }).click();
  const corner = await player.evaluate((panel) => {
    const { left, top } = panel.getBoundingClientRect();
    // Gives the topmost element one pixel inside the panel's corner, which shows that nothing
    // covers the handle there.
    return document.elementFromPoint(left + 1, top + 1)?.className;
  });
  expect(corner).toBe('corner nw');
  // A focused button takes Space as a press. After the click above, the key must still reach the
  // replay.
  await page.keyboard.press('Space');
  await becomes(page, () => __replayhub.clock.playing);
  await page.evaluate(() => __replayhub.timeline.userPause());
  await seek(page, -60);
  await player.waitFor({ state: 'hidden' });
  // With the player gone the map returns to the chosen place, which may take it some frames.
  await expect.poll(place).toEqual(chosen);
  expect(problems).toEqual([]);
});

test('a clip stays in the player while an editor moves its start past the replay’s moment', async () => {
  const body = JSON.stringify({ email: 'coach@ventrello.example', password: 'fair-winds' });
  const { token } = await (await fetch(`${site.url}v1/auth/login`, { method: 'POST', body })).json();
  const { page } = await openReplay(async (blank) => {
    await blank.setViewportSize({ width: 1300, height: 800 });
    // Runs before the page's own scripts, so they find the token when they first look for it.
    await blank.addInitScript((kept) => localStorage.setItem('brisvane.utok', kept), token);
  });
  await page.evaluate(() => __replayhub.timeline.userPause());
  await seek(page, 2);
  const player = page.locator('#vpanel');
  await player.waitFor();
  await player.getByRole('button', { name: /^Videos: add one/ }).click();
  const row = page.locator('#vman .row').filter({ hasText: '15:27' });
  await row.getByRole('button', { name: 'Edit' }).click();
  // Moves the start from 15:27:54 to 15:27:59. The replay stands at 15:27:56, which now lies
  // before the clip, and yet the player has to stay.
  await row.getByRole('button', { name: '+5 s' }).click();
  await row.filter({ hasText: '15:27:59' }).waitFor();
  await nextFrames(page);
  expect(await player.isVisible()).toBe(true);
});
