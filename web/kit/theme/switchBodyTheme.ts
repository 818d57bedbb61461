/** Puts a class on the body in place of the one that the pattern finds there. */
export function switchBodyTheme(pattern: RegExp, className: string): void {
  const { body } = document;
  if (body.className.search(pattern) < 0) body.classList.add(className);
  else body.className = body.className.replace(pattern, className);
}

/** A pattern that finds any of these classes as a whole, and never as a part of a longer one. */
export const matchAnyClass = (classNames: readonly string[]) => new RegExp(`(?<!\\S)(${classNames.join('|')})(?!\\S)`);
