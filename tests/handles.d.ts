/** What the pages leave for consoles and tests. */
declare const __replayhub: ReturnType<typeof import('#replay/hub').publishHub>;
declare const __race: import('#race/game/game').Game;
