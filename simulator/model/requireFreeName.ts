import { refuse } from './Refusal';

/** Gives the name back, or refuses it in the words by which the console knows a taken name. */
export function requireFreeName(name: string, takenNames: string[], takenCode?: number): string {
  if (!name.trim()) refuse('the name is empty');
  return takenNames.includes(name) ? refuse(`name ${name} already exist`, takenCode) : name;
}
