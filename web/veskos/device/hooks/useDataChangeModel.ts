import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { type AllModal, allModalStore } from '../core/modelStores';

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

export const useDataChangeModel = () => ({ dataModal: useAtomValue(allModalStore), ...ACCESS });
