import { useShallow } from 'zustand/react/shallow';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { useScreenStore } from '../stores/screenStore';
import { orderScreens } from './screenOrder';

/** All screens of the project in the operator's order, the super screens last. A row's `id` is the guid. */
export const useOrderedScreens = (): readonly ScreenListItem[] =>
  useScreenStore(useShallow(({ screenList, screenOrderData }) => orderScreens(screenList, screenOrderData)));
