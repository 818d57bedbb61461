import type { Simulator } from '../../simulator/startSimulator';
import type { Dice } from './Dice';
import type { RandomHands } from './randomHands';

export interface Turn extends RandomHands {
  dice: Dice;
  simulator: Simulator;
  /** Adds a detail to the line by which a failure names this action. */
  note(detail: string): void;
  /** Waits until the page has sent all that it has to send, and the devices have done it. */
  untilCalm(): Promise<void>;
  /** Ends the preparation. What has changed before this does not count as the effect of the action. */
  endPreparation(): Promise<void>;
}

export interface Action {
  kind: string;
  /** How many copies of the action are in the pack from which actions are drawn. */
  copies: number;
  /** The page on which the action is played. */
  route?: '/editor' | '/screen' | '/device';
  /** What the action may change. An edit reaches the programme only of a screen that is open to it. */
  reach: 'view' | 'edit' | 'air';
  run(turn: Turn): unknown;
}

export const onRoute = (route: Action['route'], actions: Action[]) => actions.map((action) => ({ ...action, route }));
