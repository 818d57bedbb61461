/** The fans that a console reports. The fan of its computer is read by the console monitor instead. */
export enum ConsoleFan {
  fpga = 0,
  mcu = 1,
}
