/** A wish that the relay does not grant; the game has words for every code. */
export class Refused extends Error {
  constructor(
    readonly code:
      | 'no_room'
      | 'full'
      | 'started'
      | 'limit_ip'
      | 'limit_codes'
      | 'limit_total'
      | 'limit_rooms'
      | 'course'
      | 'pow'
      | 'rate'
      | 'not_host'
      | 'bad_msg',
  ) {
    super(code);
  }
}
