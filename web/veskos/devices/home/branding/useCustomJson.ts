import { useEffect } from 'react';
import { create } from 'zustand';
import { PAGE_BASE_PATH } from '../../../foundation/config/pageKeys';
import { logger } from '../../../foundation/logging/logger';

interface CustomJsonState {
  /** The content of the file, or null until it has been read. */
  customJson: unknown;
  setCustomJson(customJson: unknown): void;
}

/** @owner page */
export const useCustomJsonStore = create<CustomJsonState>((set) => ({
  customJson: null,
  setCustomJson: (customJson) => set({ customJson }),
}));

/** Gives what the file "custom.json" beside the page says, in which a reseller names the logo. */
export function useCustomJson(): unknown {
  const { customJson, setCustomJson } = useCustomJsonStore();
  useEffect(() => {
    if (customJson) return;
    fetch(`${PAGE_BASE_PATH}custom.json`)
      .then((answer) => answer.json())
      .then(setCustomJson)
      .catch((error: unknown) => logger.error('[useCustomJson] fetch custom.json failed', error));
  }, [customJson, setCustomJson]);
  return customJson;
}
