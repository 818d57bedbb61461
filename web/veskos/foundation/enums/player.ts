/** Of an input that plays the files of a USB drive. */
export enum PlayState {
  stopped = 0,
  playing = 1,
}

/** Which way the operator steps through the files. */
export enum PlayerAction {
  playPrevious = 1,
  playNext = 2,
}
