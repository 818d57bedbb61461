/** The tests of a console, by the number under which the console knows them. */
export enum ProductionTestItem {
  startConsole = 0,
  usb_plug = 1,
  usb_read_write = 2,
  usb_test = 3,
  newwork_link = 4,
  keyboard = 5,
  screen_bad_spot = 6,
  screen_touch = 7,
  ltc_mtc = 8,
  physical_key = 9,
  interface_test = 10,
  screen_test = 11,
  fans_test = 12,
  device_self_check = 13,
}

/** The progress of a test on the page. It must not be stored as the state of a result, where 1 means passed. */
export enum ProductionTestStatus {
  notStarted = 0,
  inProgress = 1,
  testSuccess = 2,
  testFailed = 3,
}

export enum ProductionRunState {
  running = 'running',
  stopped = 'stopped',
  continue = 'continue',
}

/** The state of a test in its stored result. */
export enum TestResultStatus {
  passed = 1,
  failed = 2,
  testing = 99,
}
