/** The screen list as the operator arranged it, in the form in which it is stored. */
export interface ScreenGroupOrder {
  groupOrder: string[];
  normalOrder: string[];
  superOrder: string[];
}
