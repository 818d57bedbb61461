// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { createDefaultLayout } from '../../../../simulator/model/desk/defaultLayouts';
import { ControlKind } from '../../foundation/enums/desk';
import { ConfigType, ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { LocaleId } from '../../foundation/messages/localeId';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { AttributePanel } from './AttributePanel';
import { EditorKeys } from './EditorKeys';
import { changeDraft } from './editorActions';
import { findMidiInfo, onMIDIChange } from './midiEntries';

// The knobs and faders would ask the service for their lights.
vi.mock('./EditorControls', () => ({ EditorControls: () => null }));

const [KEY, NEXT_KEY] = [74, 75];

test('a channel that was typed for a key stays with it when the next key is pressed', async () => {
  await showPageLanguage(LocaleId.enUS);
  const deviceModel = ConsoleDeviceModel.skelda;
  const { areaList, keyFuncList = [], customBinds = [] } = createDefaultLayout(deviceModel);
  const header = { configID: 5, configName: 'Show', isDefault: false, deviceModel };
  const draftConfig: CustomConfig = {
    ...header,
    areaList,
    keyFuncList,
    customBinds,
    customFuncs: [],
    musicMIDIInfos: [],
  };
  useConsoleConfigStore.setState({ consoleType: ConsoleType.skelda });
  CustomConfigStore.setState({ draftConfig, configType: ConfigType.customConfig });
  const { container } = render(
    <>
      <EditorKeys />
      <AttributePanel />
    </>,
    { wrapper: PageLanguageProvider },
  );
  const press = (key: number) => {
    const button = container.querySelector(`[data-key="${key}"]`) ?? expect.unreachable();
    act(() => void fireEvent.pointerDown(button, { pointerId: 1, button: 0 }));
    fireEvent.pointerUp(button, { pointerId: 1 });
  };
  const readInfo = (key: number) => {
    const control = CustomConfigStore.getState()
      .keyBoardData.flatMap(({ children }) => children)
      .find((one) => one.key === key);
    return findMidiInfo(control ?? expect.unreachable(), ControlKind.key, CustomConfigStore.getState().draftConfig);
  };

  press(KEY);
  fireEvent.click(screen.getByText('MIDI'));
  act(() => changeDraft((config) => onMIDIChange(config, { ...readInfo(KEY), open: 1 })));
  const channel = screen.getByRole<HTMLInputElement>('spinbutton', { name: 'Channel' });
  act(() => channel.focus());
  fireEvent.change(channel, { target: { value: '7' } });
  press(NEXT_KEY);
  expect([KEY, NEXT_KEY].map((key) => readInfo(key).channel)).toEqual([7, 0]);
});
