/*
 * Draws the account sheet from the user it is given: a short invitation for a stranger, or the
 * name, a menu of ways on and the profile row for someone signed in. What must be asked of the
 * service is started once per user object and kept in `own`, so that a redraw in another language
 * or state repeats no request. The menu itself is built anew on each draw and picks up the kept
 * answers.
 */
import { make, pictured, textAround } from '#base/elements';
import { t } from '#texts/lang';
import { recordsIn, type ServerRow, textOf } from './answers';
import { AccountBlock, nameOf } from './block';
import { clubVideosUrl, SAILORS_URL } from './links';
import { ProfileRow } from './profile';
import { ask } from './service';
import type { SignedInUser, SignIn } from './signin';

export interface AccountMenuOptions {
  /** The session on show and what belongs to it; none on a page without one. */
  session?: string;
  debriefUrl?: string;
  onMySessions?(): void;
}

/** What is read once for whoever signs in. */
interface Own {
  user: SignedInUser;
  /** The first club whose videos the user looks after; null without one. */
  videoClub: Promise<string | null>;
  profile: ProfileRow | null;
}

/** A sheet of its own: the form, or where a signed-in person can go from here. */
export class AccountMenu extends AccountBlock {
  protected override isUnfolded = true;
  private own: Own | null = null;

  constructor(
    element: HTMLElement,
    signIn: SignIn,
    private readonly options: AccountMenuOptions = {},
  ) {
    // Without a session the empty string makes `clubVideosUrl` leave `from` out of its address.
    super(element, signIn, options.session ?? '');
  }

  protected say(user: SignedInUser | null): (string | Node)[] {
    if (!user) return [make('p', { textContent: t('Sign in to see all your sessions and boats.') })];
    // Compared by identity: the same user object keeps its promise and its `ProfileRow`, while a
    // new object, even for the same person, starts both requests again.
    if (this.own?.user !== user) this.own = readOwn(user, this.signIn.token());
    // The kept row outlives a change of language, so its texts are set again on each draw.
    this.own.profile?.relang();
    const name = make('b', { textContent: nameOf(user) || t('you') });
    const line = make('p', {}, ...textAround(t('Signed in as {name}'), 'name', name));
    return [line, this.menu(this.own), this.own.profile?.element ?? ''];
  }

  private menu({ user, videoClub }: Own): HTMLElement {
    const { debriefUrl, onMySessions } = this.options;
    const menu = make('nav', { ariaLabel: t('Account') });
    if (onMySessions) menu.append(button(t('🗂 My sessions'), onMySessions, 'sessions'));
    if (debriefUrl) menu.append(link(t('📊 Debrief ↗'), debriefUrl, 'debrief'));
    const videos = link(t('🎞 Club videos'), '', 'videos');
    videos.hidden = true;
    // The link shows only once a club is known. On a redraw the promise has often settled already,
    // and the link appears right after. No rejection needs handling, as `readOwn` turns a failure
    // into null.
    void videoClub.then((club) => {
      videos.hidden = club === null;
      videos.href = clubVideosUrl(club ?? '', this.session);
    });
    menu.append(videos);
    if (user.role === 'coach' || user.role === 'admin')
      menu.append(link(t('🧍 Sailors ↗'), SAILORS_URL, 'sailors'));
    menu.append(button(t('Sign out'), () => void this.signIn.signOut()));
    return menu;
  }
}

function readOwn(user: SignedInUser, token: string): Own {
  const videoClub = ask<ServerRow | null>('/v1/my/video-clubs', { token }).then(
    (answer) => textOf(recordsIn(answer?.clubs)[0]?.code) || null,
    () => null,
  );
  // Making a `ProfileRow` sends a request at once, so none is made for a user without an e-mail to
  // show.
  return { user, videoClub, profile: user.email ? new ProfileRow(token) : null };
}

function link(text: string, href: string, className: string): HTMLAnchorElement {
  return make('a', { href, className }, ...pictured(text));
}

function button(text: string, press: () => void, className = ''): HTMLElement {
  return make('button', { type: 'button', onclick: press, className }, ...pictured(text));
}
