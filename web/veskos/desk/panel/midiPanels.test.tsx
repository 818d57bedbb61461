// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { readDeviceReport, type UniformProtocolFrame } from '../../../common/frames/index';
import { ControlKind, KnobPushRodIndex } from '../../foundation/enums/desk';
import { DeskUseType } from '../../foundation/enums/deskConfig';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { useBizModelStore } from '../stores/bizModelStore';
import { KnobMidiPanel, PushRodMidiPanel } from './midiPanels';

/**
 * Holds a pair of tag and data for each frame, read back from its bytes, so that the tests compare
 * what the service would receive and not the arguments of a call.
 */
const sent: unknown[] = [];
const panel = { useType: DeskUseType.useModel, isSend: true };

afterEach(cleanup);
beforeEach(async () => {
  await showPageLanguage(LocaleId.enUS);
  // Emptied in place, because sendFrame and the tests share this one array. Otherwise a test would
  // also see the frames of the one before it.
  sent.length = 0;
  const sendFrame = ({ buffer }: UniformProtocolFrame) => {
    const { tag, data } = readDeviceReport(buffer) ?? {};
    sent.push([tag, data]);
  };
  GlobalInstances.getInstance().setWsWorker({ sendFrame } as never);
  useBizModelStore.setState({
    bindingResult: [
      { unique: 'width', type: ControlKind.knob, index: KnobPushRodIndex.knob2 },
      { unique: 'opacity', type: ControlKind.pushRod, index: KnobPushRodIndex.pushRod1 },
    ],
    pushProgressValue: [{ unique: 'opacity', value: 50 }],
  });
});

test('a knob says which way it turns, and how far', () => {
  render(<KnobMidiPanel {...panel} />, { wrapper: PageLanguageProvider });
  const knob = screen.getByRole('spinbutton', { name: /^Encoder 2, ./ });
  fireEvent.keyDown(knob, { key: 'ArrowUp' });
  fireEvent.keyDown(knob, { key: 'PageDown' });
  // ArrowUp is one tick with direction 1, PageDown ten ticks with direction 0. A knob has no
  // position to tell, so adcValue stays 1 whatever the turn. Index 1 is the second encoder, since
  // the indexes count from 0.
  expect(sent).toEqual([
    [0x901400, { index: 1, adcValue: 1, direction: 1, tick: 1 }],
    [0x901400, { index: 1, adcValue: 1, direction: 0, tick: 10 }],
  ]);
});

test('a fader stands where its value is, and says where it is pushed to', () => {
  render(<PushRodMidiPanel {...panel} />, { wrapper: PageLanguageProvider });
  const fader = screen.getByRole('slider', { name: /^Fader 1, ./ });
  expect(fader.getAttribute('aria-valuenow')).toBe('50');
  fireEvent.keyDown(fader, { key: 'ArrowUp' });
  fireEvent.keyDown(fader, { key: 'End' });
  fireEvent.keyDown(fader, { key: 'End' });
  // Three presses make two frames, because the second End changes nothing. ArrowUp goes from 50 to
  // 51 per cent, and 51 per cent of 4096 is 2088.96, which is sent as 2088. End is 100 per cent,
  // the full 4096.
  expect(sent).toEqual([
    [0x901401, { adcValue: 2088, index: 4 }],
    [0x901401, { adcValue: 4096, index: 4 }],
  ]);
  // A value from the store moves the fader even after it has been pushed by hand, here from 100 to
  // 20.
  act(() => useBizModelStore.setState({ pushProgressValue: [{ unique: 'opacity', value: 20 }] }));
  expect(fader.getAttribute('aria-valuenow')).toBe('20');
});

test('a fader begins where the real one stands, and stays where a value has left it', () => {
  useBizModelStore.setState({ pushProgressValue: [] });
  // Without a percentage the list is empty, as it is on a page that has not yet read the
  // positions.
  const draw = (percent?: number) => (
    <PushRodMidiPanel {...panel} pushPostions={percent === undefined ? [] : [{ index: 4, percent }]} />
  );
  const { rerender } = render(draw(), { wrapper: PageLanguageProvider });
  const readPlace = () => screen.getByRole('slider', { name: /^Fader 1/ }).getAttribute('aria-valuenow');
  // The position comes only after the first drawing, so the fader must take it up later and not
  // just when it is mounted.
  rerender(draw(30));
  expect(readPlace()).toBe('30');
  act(() => useBizModelStore.setState({ pushProgressValue: [{ unique: 'opacity', value: 80 }] }));
  expect(readPlace()).toBe('80');
  // With neither a binding nor a value left, the fader must keep 80. It may not fall to 0 or go
  // back to the 30 that pushPostions still holds.
  act(() => useBizModelStore.setState({ bindingResult: [], pushProgressValue: [] }));
  expect(readPlace()).toBe('80');
});
