// A copy of the open configuration with its unsaved changes, which lies in the page's storage until they are saved or
// given up. The console never reads it, so after a crash the changes can only be taken from there by hand.
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { isEqual } from '../../../common/isEqual';
import { logger } from '../../foundation/logging/logger';
import { pageStorage } from '../../foundation/storage/pageStorage';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { CUSTOM_CONFIG_STORAGE_KEY } from '../constants';
import { CustomConfigStore } from '../stores/customConfigStore';

const REST_MS = 1000;

export const saveDraftConfig = (config: CustomConfig): void =>
  pageStorage.setItem(CUSTOM_CONFIG_STORAGE_KEY, JSON.stringify(config));

export const clearDraftConfig = (): void => pageStorage.removeItem(CUSTOM_CONFIG_STORAGE_KEY);

/** Keeps the changes while the editor is open, each time that the operator rests. */
export function useTemporaryConfigSave(): void {
  const config = useStore(CustomConfigStore, (state) => state.config);
  const draftConfig = useStore(CustomConfigStore, (state) => state.draftConfig);
  useEffect(() => {
    const timer = setTimeout(() => {
      if (!config || !draftConfig || isEqual(config, draftConfig)) return;
      logger.info('保存临时配置文件');
      saveDraftConfig(draftConfig);
    }, REST_MS);
    return () => clearTimeout(timer);
  }, [config, draftConfig]);
}
