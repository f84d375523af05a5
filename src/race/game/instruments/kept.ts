/** Hands a value on only when it is another one: each write to the page costs the browser a layout or a picture. */
export function kept<Value>(write: (value: Value) => void): (value: Value) => void {
  let last: Value | undefined;
  return (value) => {
    if (value === last) return;
    last = value;
    write(value);
  };
}
