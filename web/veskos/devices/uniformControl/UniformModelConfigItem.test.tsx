// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ModelId } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { UniformModelConfigItem } from './UniformModelConfigItem';

test('a first primary device that was refused is not shown as chosen', async () => {
  setPageLanguage(LocaleId.enUS);
  const modelIds = [ModelId.Yorv2];
  const onChangeMaster = vi.fn();
  const props = {
    name: 'Yorv2',
    modelIds,
    isSupportSelectedMajor: true,
    index: 0,
    advancedDisabled: false,
    majorOptions: [{ sn: 'A', ip: '10.0.0.1', name: 'Wall' }],
    curWorkInfo: { advanceCtrl: [{ modelId: ModelId.Yorv2, enable: OnOff.on, masterDevice: '' }] },
    engineCommonData: {},
    deviceList: [],
    allDeviceList: [],
    curEngineUniformStatusData: [],
    handleAdvancedUniformChange: vi.fn(),
    onChangeMaster,
  } as unknown as Parameters<typeof UniformModelConfigItem>[0];
  render(<UniformModelConfigItem {...props} />, { wrapper: PageLanguageProvider });
  const field = screen.getByRole('combobox');
  const readShown = () => field.closest('.ant-select')?.textContent;
  const before = readShown();
  fireEvent.mouseDown(field);
  fireEvent.click(await screen.findByTitle('Wall (10.0.0.1)'));
  expect(onChangeMaster).toHaveBeenCalledExactlyOnceWith('A', modelIds);
  expect(readShown()).toBe(before);
});
