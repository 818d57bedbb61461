/*
 * Renders the alarm log with a single record and searches for something that does not occur in it.
 * An empty list can mean a quiet period or a search without hits, and the test tells the two texts
 * apart.
 */
import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { deviceManager } from '../../device/core/DeviceManager';
import { AlarmKind, AlarmLevel } from '../../foundation/enums/monitoring';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { AlarmLog } from './AlarmLog';

afterEach(cleanup);

test('a search without a hit does not say that there were no alarms', async () => {
  await setPageLanguage(LocaleId.enUS);
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  // Time 5 lies after the range start of 0, so the record belongs to the log and only the search
  // can hide it.
  const record = { id: 1, time: 5, kind: AlarmKind.temperature, level: AlarmLevel.error, value: 80, cabinetID: 7 };
  const alarms = [{ sn: 'A', monitorAlarmInfo: { records: [record], cabinetStates: [] } }];
  const props = { rangeTime: { start: 0 }, hours: 1, isLoaded: true, failure: undefined };
  const nothing = () => {};
  render(<AlarmLog {...props} alarms={alarms} onHours={nothing} onLocate={nothing} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'nowhere' } });
  // Both checks are needed, as the first alone would pass if the two texts were shown together.
  expect(await screen.findByText('No results')).toBeDefined();
  expect(screen.queryByText('No anomaly records')).toBeNull();
});
