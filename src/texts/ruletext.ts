import { t } from './strings';

/** A racing rule's line in the player's language; an unknown rule is its own text. */
export function ruleText(rule: string): string {
  const key = `rule_${rule}`;
  const line = t(key);
  return line === key ? rule : line;
}
