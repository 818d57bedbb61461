/** The kind of object that an entry of the timed playlist plays. */
export enum PlaylistContentType {
  preset = 'preset',
  signal = 'signal',
}

export enum PlaylistMode {
  loop = 1,
  timer = 2,
}
