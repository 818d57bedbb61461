/** The pages of the test tool, by their place in the address. */
export enum ProductionRoute {
  doctor = 'production/doctor',
  aging = 'production/aging',
  consoleBareMetal = 'production/bare-metal',
  consoleMachine = 'production/complete-machine',
  consoleAging = 'production/console-aging',
  consoleMaintenance = 'production/maintenance',
  autoTest = 'production/autoTest',
  boardTest = 'production/boardTest',
  powerTest = 'production/powerTest',
  agingAutoTest = 'production/agingAutoTest',
}

export const LOGIN_ROUTE = 'login';
