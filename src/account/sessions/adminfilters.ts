/*
 * Gives an admin two select boxes that narrow the list of sessions by club and by owner. `render`
 * notices when another admin, or none, is signed in and starts a read, which calls `render` again
 * once the choices are there. A pick is written into the `wanted` object shared with the caller
 * before `onChange` is called.
 */
import { make } from '#base/elements';
import { tryAgain } from '#base/tryagain';
import { t } from '#texts/lang';
import { recordsIn, type ServerRow } from '../answers';
import { ask } from '../service';
import type { SignIn } from '../signin';

interface Choice {
  value: string;
  label: string;
}

/** An admin sees every club's sessions, and picks those of one club or of one user. */
export class AdminFilters {
  readonly element = make('div', { className: 'admin', hidden: true });
  private readonly club = make('select');
  private readonly owner = make('select');
  private clubs: Choice[] = [];
  private owners: Choice[] = [];
  /** Whose choices these are; empty for nobody's. */
  private readFor = '';

  constructor(
    private readonly signIn: SignIn,
    private readonly wanted: { club: string; owner: string },
    onChange: () => void,
  ) {
    this.element.append(this.club, this.owner);
    for (const key of ['club', 'owner'] as const) {
      this[key].onchange = () => {
        wanted[key] = this[key].value;
        onChange();
      };
    }
  }

  render(): void {
    const { user } = this.signIn;
    const admin = user?.role === 'admin' ? user.user_id : '';
    // Picks of the previous admin must not narrow the next one's list. `readFor` is set before the
    // read starts, so the renders that follow do not start another; after a failure none is tried
    // until the admin changes.
    if (admin !== this.readFor) {
      this.readFor = admin;
      this.wanted.club = this.wanted.owner = '';
      this.clubs = [];
      if (admin) void this.read(admin);
    }
    // The clubs decide for both boxes: while none are read, the owners stay hidden too.
    this.element.hidden = !admin || !this.clubs.length;
    fill(this.club, t('School'), [{ value: '', label: t('All schools') }, ...this.clubs], this.wanted.club);
    fill(this.owner, t('User'), [{ value: '', label: t('All users') }, ...this.owners], this.wanted.owner);
  }

  /** Reads the choices; when they cannot be read, the filters stay hidden. */
  private async read(admin: string): Promise<void> {
    const token = this.signIn.token();
    const filters = await tryAgain(() => ask<ServerRow | null>('/v1/admin/session-filters', { token })).catch(
      () => null,
    );
    // An answer that arrives after somebody else signed in, or after signing out, is dropped.
    if (admin !== this.readFor) return;
    this.clubs = recordsIn(filters?.clubs).map(({ code, sessions }) => choice(code, code, sessions));
    this.owners = recordsIn(filters?.owners).map(({ user_id, display_name, email, sessions }) =>
      choice(user_id, display_name || email || user_id, sessions),
    );
    this.render();
  }
}

/**
 * The count is part of the label: code "ABC" with 12 sessions reads "ABC (12)".
 */
function choice(value: unknown, name: unknown, sessions: unknown): Choice {
  return { value: String(value), label: `${name} (${sessions})` };
}

/** A list that is open on the screen would close if its choices were made anew. */
function fill(select: HTMLSelectElement, label: string, choices: readonly Choice[], chosen: string): void {
  select.ariaLabel = label;
  // Labels are compared in order, so "ABC (12)" becoming "ABC (13)" rebuilds the options, as does
  // a change of language.
  const isFilled =
    select.length === choices.length && choices.every(({ label }, i) => select.options[i]!.label === label);
  if (!isFilled) {
    select.replaceChildren(
      ...choices.map(({ value, label }) => make('option', { value, textContent: label })),
    );
  }
  // Set last, since a select can only take a value that one of its options has.
  select.value = chosen;
}
