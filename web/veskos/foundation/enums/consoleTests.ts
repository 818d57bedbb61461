/** The fans that a console reports itself. That of its computer is read by the console monitor. */
export enum ConsoleFan {
  fpga = 0,
  mcu = 1,
}
