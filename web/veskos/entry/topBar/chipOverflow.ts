/**
 * Splits the devices into those with a chip and those behind the button. The entered device always shows: it takes the
 * last place when it has none of its own.
 */
export function splitChips(snList: readonly string[], enteredSn: string | undefined, room: number) {
  const shown = snList.slice(0, Math.max(room, 1));
  if (enteredSn && snList.includes(enteredSn) && !shown.includes(enteredSn)) shown[shown.length - 1] = enteredSn;
  return { shown, hidden: snList.filter((sn) => !shown.includes(sn)) };
}
