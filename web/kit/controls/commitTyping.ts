/** Takes the focus from the field that has it. Controls that are pressed without taking the focus call this first. */
export function commitTyping(): void {
  document.querySelector<HTMLElement>('input:focus, textarea:focus')?.blur();
}
