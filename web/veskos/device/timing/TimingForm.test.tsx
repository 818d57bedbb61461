// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { toast } from '../../../kit/toast/toast';
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { EdidTimingStandard, InterlaceMode, TimingSelect } from '../../foundation/enums/timing';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { Timing } from '../../foundation/types/timing';
import { deviceManager } from '../core/DeviceManager';
import type { DeviceInterface } from '../settings/interfaceSetting';
import { reviewTiming, type TimingReview } from './reviewTiming';
import { TimingForm } from './TimingForm';

vi.mock('./reviewTiming');

afterEach(cleanup);

const STORED = {
  select: TimingSelect.custom,
  timing: {} as Timing,
  thumbTiming: {
    width: 1920,
    height: 1080,
    frame: 60,
    interlaced: InterlaceMode.LineByLine,
    standardType: EdidTimingStandard.NoStandard,
  },
};

test('a timing that had to be changed since Apply was pressed waits until the operator has seen it', async () => {
  const answers: ((rateLimit: number) => void)[] = [];
  vi.mocked(reviewTiming).mockImplementation(
    ({ now }) =>
      new Promise<TimingReview>((resolve) =>
        answers.push((rateLimit) => {
          const frame = Math.min(now.thumbTiming.frame, rateLimit);
          const choice = { ...now, thumbTiming: { ...now.thumbTiming, frame } };
          resolve({ choice, rates: [frame], notes: [], ranges: {} });
        }),
      ),
  );
  const warn = vi.spyOn(toast, 'warning');
  const apply = vi.fn(async (_choice: object) => true);
  render(<TimingForm name="output" stored={STORED} interfaces={[]} apply={apply} />);
  const answer = (rateLimit: number) => act(async () => answers.at(-1)?.(rateLimit));
  const press = () => fireEvent.click(screen.getAllByRole('button').at(-1) ?? expect.unreachable());
  await answer(60);

  const height = screen.getByLabelText('input-edid-height');
  fireEvent.change(height, { target: { value: '4320' } });
  fireEvent.blur(height);
  press();
  await answer(30);
  expect([apply.mock.calls.length, warn.mock.calls.length]).toEqual([0, 1]);

  press();
  await answer(30);
  expect(apply.mock.calls).toMatchObject([[{ thumbTiming: { height: 4320, frame: 30 } }]]);
});

test('the form offers what the description of the device says now, also when that comes later', async () => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  const describe = (...widths: number[]) => {
    const rows = widths.map(
      (width) => `<ResolutionRatio Width="${width}" Height="1080"><Enum Value="6000"/></ResolutionRatio>`,
    );
    const table = `<ResolutionRatios><CapacityMode Value="0">${rows.join('')}</CapacityMode></ResolutionRatios>`;
    const description = describedBy({ 'connector/resolutionratio.xml': table });
    deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.xml, description);
  };
  vi.mocked(reviewTiming).mockImplementation(async ({ now }) => ({ choice: now, rates: [], notes: [], ranges: {} }));
  const connectorInfo = { capacity: ConnectorCapacity._4k };
  const interfaces = [{ sn: 'A', auxiliaryInfo: { connectorInfo } } as DeviceInterface];
  await act(async () => describe(1920));
  await act(async () =>
    render(<TimingForm name="input" stored={STORED} interfaces={interfaces} apply={async () => true} />),
  );
  const readWidths = () => vi.mocked(reviewTiming).mock.lastCall?.[0].offer.entries.map(({ width }) => width);
  expect(readWidths()).toEqual([1920]);
  await act(async () => describe(1920, 2560));
  const height = screen.getByLabelText('input-edid-height');
  fireEvent.change(height, { target: { value: '1200' } });
  await act(async () => fireEvent.blur(height));
  expect(readWidths()).toEqual([1920, 2560]);
});

test('a size that was typed stays whole when another console sets a timing, until the device has it or gets a file', async () => {
  vi.mocked(reviewTiming).mockImplementation(async ({ before, now }) => {
    // A kept entry has been reviewed already, and this review takes every further change back.
    const isTyped = now.thumbTiming.height === 1200 && before.thumbTiming.height === 1080;
    return { choice: isTyped ? now : before, rates: [], notes: [], ranges: {} };
  });
  const draw = (size: object = {}, select = TimingSelect.custom) => (
    <TimingForm
      name="input"
      stored={{ ...STORED, select, thumbTiming: { ...STORED.thumbTiming, ...size } }}
      interfaces={[]}
      apply={async () => true}
    />
  );
  const { rerender } = render(draw());
  const store = (...stored: Parameters<typeof draw>) => act(async () => rerender(draw(...stored)));
  const read = () => ['width', 'height'].map((side) => screen.getByLabelText(`input-edid-${side}`));
  const readSize = () => read().map((field) => (field as HTMLInputElement).value);
  const canApply = () => !(screen.getAllByRole('button').at(-1) as HTMLButtonElement).disabled;
  async function type(): Promise<void> {
    const [, height = expect.unreachable()] = read();
    fireEvent.change(height, { target: { value: '1200' } });
    await act(async () => fireEvent.blur(height));
  }

  await type();
  await store({ width: 3840, height: 2160 });
  expect([readSize(), canApply()]).toEqual([['1920', '1200'], true]);
  await store({ height: 1200 });
  expect([readSize(), canApply()]).toEqual([['1920', '1200'], false]);
  await store();
  expect([readSize(), canApply()]).toEqual([['1920', '1080'], false]);

  await type();
  await store({ width: 1280, height: 720 }, TimingSelect.edidFile);
  expect([readSize(), canApply()]).toEqual([['1280', '720'], false]);
});
