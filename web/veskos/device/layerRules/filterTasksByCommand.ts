/** The key of a held task starts with its command's code and a "-". */
export const filterTasksByCommand = <Task>(codes: readonly number[], tasks: ReadonlyMap<string, Task>) =>
  new Map([...tasks].filter(([key]) => codes.includes(Number.parseInt(key, 10))));
