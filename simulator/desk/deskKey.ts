/*
 * Joins what a key shows with what pressing it does.
 */
import type { KeyMeaning } from '../model/desk/keys/keyMeaning';
import type { KeyFace } from './deskView';

export type DeskKey = KeyFace & KeyMeaning;
