import type { Simulator } from '../../simulator/startSimulator';
import type { Dice } from './Dice';
import type { RandomHands } from './randomHands';

export interface Turn extends RandomHands {
  dice: Dice;
  simulator: Simulator;
  /** Adds to the line that stands for this action after a failure. */
  note(detail: string): void;
  /** Until the page has sent what it has to send, and the devices have done it. */
  untilCalm(): Promise<void>;
  /** What has changed up to here does not count as the effect of the action. */
  endPreparation(): Promise<void>;
}

export interface Action {
  kind: string;
  /** How often it is in the pack from which the actions are drawn. */
  copies: number;
  /** The page that it needs. */
  route?: '/editor' | '/screen' | '/device';
  /** How far it may reach. An edit reaches the programme only of a screen that is open to it. */
  reach: 'view' | 'edit' | 'air';
  run(turn: Turn): unknown;
}

export const onRoute = (route: Action['route'], actions: Action[]) => actions.map((action) => ({ ...action, route }));
