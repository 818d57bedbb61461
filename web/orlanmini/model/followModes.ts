import { FollowMode } from './enums';

/** The follow modes that the operator can choose, in the order in which they are offered. */
export const FOLLOW_MODE_LIST: readonly FollowMode[] = [
  FollowMode.around,
  FollowMode.follow,
  FollowMode.leftAndRight,
  FollowMode.upAndDown,
];
