export enum NetPortMode {
  physics = 0,
  fiber = 1,
}

export enum NetportBackupMode {
  port = 0,
  adjacent = 1,
}

export enum PortLinkState {
  nolink = 0,
  link = 1,
  noLinkCopy = 2,
  linkCopy = 3,
  noLinkBackup = 4,
  linkBackup = 5,
}

/** Of network and fibre ports alike. */
export enum PortWorkMode {
  none = 0,
  Copy = 1,
  BackUp = 2,
}

/** Of IP, OPT and Dante ports alike. */
export enum PortRole {
  main = 0,
  backup = 1,
}

export enum FiberState {
  idle = 0,
  in = 1,
  send = 2,
  mix = 3,
}

export enum OptSendMode {
  compatible = 0,
  single = 1,
  multi = 2,
}

/** How a command for the serial port is written. */
export enum CommandContentType {
  text = 0,
  hex = 1,
}

export enum DhcpMode {
  static = 0,
  dynamic = 1,
}
