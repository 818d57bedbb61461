import { useEffect } from 'react';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { type AllModal, allModalStore, fillDataModel } from './dataModel';

/** Gives the sections with these names, which are joined by commas. Without names it gives all sections. */
function getter(names?: string): Partial<AllModal> {
  const sections = Object.entries(allModalStore.get());
  return Object.fromEntries(sections.filter(([name]) => names?.split(',').includes(name) ?? true));
}

/**
 * Changes some of the sections. A change starts from the newest data and not from what a view has drawn, so no change
 * undoes another.
 */
const setterAllData = (part: Partial<AllModal>) => allModalStore.set({ ...allModalStore.get(), ...part });

const setterOf =
  <Name extends keyof AllModal>(name: Name) =>
  (part: Partial<AllModal[Name]>) =>
    setterAllData({ [name]: { ...allModalStore.get()[name], ...part } });

const ACCESS = {
  getter,
  setterAllData,
  setterScreens: setterOf('screens'),
  setterLayers: setterOf('layers'),
  setterInputs: setterOf('inputs'),
  setterPreset: setterOf('preset'),
  setterMedias: setterOf('medias'),
  setterCues: setterOf('cues'),
};

/** Gives a view the business lists of the console, and the functions that read and change them by section. */
export function useDataChangeModel() {
  useEffect(fillDataModel, []);
  return { dataModal: useAtomValue(allModalStore), ...ACCESS };
}
