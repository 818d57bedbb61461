import { useEffect } from 'react';
import { useScreenStore } from '../../screens/stores/screenStore';
import { useLedScreenStore } from './ledScreenStore';

/** Gives the bar below the canvases of an LED screen its screen, and whether the gamut is shown. That ends with the bar. */
export function useCanvasGamutState() {
  const currentScreen = useScreenStore((state) => state.currentScreen);
  const isGamut = useLedScreenStore((state) => state.isGamut);
  useEffect(() => () => useLedScreenStore.getState().setIsGamut(false), []);
  return { currentScreen, isGamut };
}
