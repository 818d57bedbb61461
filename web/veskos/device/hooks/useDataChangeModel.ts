import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { type AllModal, allModalStore } from '../core/modelStores';

/** The names are joined by commas. Without any it gives all sections. */
function getter(names?: string): Partial<AllModal> {
  const sections = Object.entries(allModalStore.get());
  return Object.fromEntries(sections.filter(([name]) => names?.split(',').includes(name) ?? true));
}

/** It starts from the newest model, never from that of a render, so no write undoes another. */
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
