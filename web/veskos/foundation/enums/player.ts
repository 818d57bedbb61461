/** The state of an input that plays the files of a USB drive. */
export enum PlayState {
  stopped = 0,
  playing = 1,
}

/** The direction in which the operator steps through the files. */
export enum PlayerAction {
  playPrevious = 1,
  playNext = 2,
}
