export enum AudioCardType {
  dante = 0,
  audio = 1,
  video = 2,
}

export enum AudioChannelType {
  TX = 0,
  RX = 1,
}

export enum AudioChannelState {
  offline = 0,
  online = 1,
}

export enum AudioMuteState {
  normal = 0,
  mute = 1,
}

export enum AudioSourceKind {
  layer = 1,
  follow = 2,
  audioIn = 3,
}

export enum DanteStatus {
  normal = 0,
  capabilityErr = 1,
  storeErr = 2,
  userPartitionErr = 3,
}

export enum DanteMode {
  switch = 0,
  redundancy = 1,
}

export enum DanteNetCapability {
  unsupported = 0,
  support = 1,
}
