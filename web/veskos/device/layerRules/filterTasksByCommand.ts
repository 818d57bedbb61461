/**
 * Picks the held tasks that belong to certain commands. The key of a task starts with the code of its command and a
 * "-".
 */
export const filterTasksByCommand = <Task>(codes: readonly number[], tasks: ReadonlyMap<string, Task>) =>
  new Map([...tasks].filter(([key]) => codes.includes(Number.parseInt(key, 10))));
