/** The faults of a cabinet. */
export enum AbnormalCategory {
  temperature = 'temperature',
  voltage = 'voltage',
  bitError = 'errorBit',
}

/** The subject of a record of the monitoring log. */
export enum AlarmKind {
  temperature = 'temperature',
  voltage = 'voltage',
  bitError = 'errorBit',
  link = 'link',
  source = 'source',
  backup = 'backup',
}

/** The severity of a record. `normal` means that a fault is over. */
export enum AlarmLevel {
  normal = 'normal',
  warning = 'warning',
  error = 'error',
}
