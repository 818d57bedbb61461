/** What can be wrong with a cabinet. */
export enum AbnormalCategory {
  temperature = 'temperature',
  voltage = 'voltage',
  bitError = 'errorBit',
}

/** What a record of the monitoring log is about. */
export enum AlarmKind {
  temperature = 'temperature',
  voltage = 'voltage',
  bitError = 'errorBit',
  link = 'link',
  source = 'source',
  backup = 'backup',
}

/** `normal` tells that a fault is over. */
export enum AlarmLevel {
  normal = 'normal',
  warning = 'warning',
  error = 'error',
}
