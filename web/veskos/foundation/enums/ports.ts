export enum NetPortMode {
  physics = 0,
  fiber = 1,
}

/** The cables that are being tested on a screen whose network ports back each other up. */
export enum NetportBackupVerify {
  off = 0,
  main = 1,
  backup = 2,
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

/** The way in which a second network or fibre port supports the first. */
export enum PortWorkMode {
  none = 0,
  Copy = 1,
  BackUp = 2,
}

/** The role of an IP, OPT or Dante port. */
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

/** The kind of signal that an HDMI output sends to its display. */
export enum HdmiOutputMode {
  AUTO = 0,
  DVI = 1,
  HDMI = 2,
  FORCE_DVI = 3,
  FORCE_HDMI = 4,
}

export enum HdmiDriverMode {
  NORMAL = 0,
  ENHANCED = 1,
  ADVANCED = 2,
}

export enum DpSwingMode {
  AUTO = 0,
  MANUAL = 1,
}

export enum OptSendMode {
  compatible = 0,
  single = 1,
  multi = 2,
}

/** The notation of a command for the serial port. */
export enum CommandContentType {
  text = 0,
  hex = 1,
}

export enum DhcpMode {
  static = 0,
  dynamic = 1,
}

/** Whether a network port gets its DNS servers from the network. */
export enum AutoDnsMode {
  no = 0,
  yes = 1,
}
