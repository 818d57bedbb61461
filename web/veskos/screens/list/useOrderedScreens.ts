import { useMemo } from 'react';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { useScreenStore } from '../stores/screenStore';
import { orderScreens } from './screenOrder';

/** All screens of the project in the operator's order. A row's `id` is the guid. */
export function useOrderedScreens(): readonly ScreenListItem[] {
  const screens = useScreenStore(({ screenList }) => screenList);
  const order = useScreenStore(({ screenOrderData }) => screenOrderData);
  return useMemo(() => orderScreens(screens, order), [screens, order]);
}
