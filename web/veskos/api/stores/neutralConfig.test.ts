/*
 * Covers how looks are loaded into the shared store and how a model's name is chosen. The loading
 * gets a source whose picture fetch fails for one address, and the name lookup gets a
 * configuration with a single English entry.
 */
import { expect, test } from 'vitest';
import { ModelId, NeutralConfigMode } from '../../foundation/enums/device';
import { LocaleId } from '../../foundation/messages/localeId';
import {
  CustomAttributeType,
  DeviceCustomType,
  getBrandModelName,
  loadNeutralConfig,
  useNeutralConfigStore,
} from './neutralConfig';

test('a picture that cannot be had leaves the rest of the page as it is', async () => {
  const baseInfoData = { mode: NeutralConfigMode.custom, identification: 'Own' };
  await loadNeutralConfig({
    readCustomData: async () => ({
      baseInfoData,
      softwareData: [{ logoUrl: 'a' }, { logoUrl: 'gone' }],
      hardwareData: [{ picUrl: 'b' }],
    }),
    // These looks are stored as they were read, so 'n' is expected without the blob address.
    readNeutralData: async () => [{ logoUrl: 'n' }],
    async toLocalImage(url) {
      // Becomes an empty text for this picture alone. If the rejection went further, the store
      // would not be filled at all.
      if (url === 'gone') throw new Error('404');
      return `blob:${url}`;
    },
  });
  expect(useNeutralConfigStore.getState()).toMatchObject({
    baseInfo: baseInfoData,
    softwareDataList: [
      { logoUrl: 'blob:a', defaultLogo: 'blob:a' },
      { logoUrl: '', defaultLogo: '' },
    ],
    hardwareDataList: [{ picUrl: 'blob:b', defaultPic: 'blob:b' }],
    neutralSoftwareDataList: [{ logoUrl: 'n' }],
  });
});

test('a model has the name that its company gives it in the page language', () => {
  const { custom } = NeutralConfigMode;
  const deviceCustom = [{ type: DeviceCustomType.brandModel, value: 'Own 1' }];
  const attribute = { mode: custom, type: CustomAttributeType.hardware, language: LocaleId.enUS, deviceCustom };
  const configuration = { mode: custom, company: { customAttribute: [attribute] } };
  const device = { modelId: ModelId.Fyrn3 };
  expect(getBrandModelName(configuration, device, LocaleId.enUS)).toBe('Own 1');
  // No entry has this language, and in custom mode the standard name then takes its place.
  expect(getBrandModelName(configuration, device, LocaleId.zhCN)).toBe('Fyrn3');
  expect(getBrandModelName(undefined, device, LocaleId.enUS)).toBe('Fyrn3');
});
