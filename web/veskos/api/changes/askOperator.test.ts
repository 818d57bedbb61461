/*
 * Checks what happens to an open question when the last device leaves. Both tests list one device,
 * ask, wait for the dialog and then empty the list. A question about the show must then answer
 * itself with no, while the other must stay until Yes is pressed.
 */
import '../../../../tests/support/drawnInProcess';
import { expect, test } from 'vitest';
import { formatMessage } from '../../foundation/messages/lookup';
import type { DeviceRecord } from '../../foundation/types/device';
import { useDeviceListStore } from '../stores/deviceListStore';
import { askOperator } from './askOperator';

/** Finds the open dialog. One that is being closed fades out first. */
const findQuestion = () => document.querySelector('[role=dialog]:not(.ant-zoom-leave)');

test('a question that is still open when its device leaves is closed, and answered with no', async () => {
  useDeviceListStore.setState({ deviceList: [{ sn: 'A' } as DeviceRecord] });
  const answer = askOperator({ title: 'Timing', question: 'The audience will lose the picture.', names: ['Main'] });
  // The device must leave while the question is open, so the dialog has to be there first.
  await expect.poll(findQuestion).not.toBeNull();
  useDeviceListStore.setState({ deviceList: [] });
  expect(await answer).toBe(false);
  // The answer is given before the dialog is destroyed, so its disappearance has to be waited for
  // separately.
  await expect.poll(findQuestion).toBeNull();
});

test('a question that is not about the show waits for its answer, whichever device leaves', async () => {
  useDeviceListStore.setState({ deviceList: [{ sn: 'A' } as DeviceRecord] });
  const subject = { title: 'Save', question: 'Another console has saved this.', names: ['Evening'] };
  const answer = askOperator({ ...subject, isAboutShow: false });
  await expect.poll(findQuestion).not.toBeNull();
  useDeviceListStore.setState({ deviceList: [] });
  const buttons = [...(findQuestion()?.querySelectorAll('button') ?? [])];
  // The button is found by the message that `askOperator` gives it, so the test does not depend on
  // the language.
  buttons.find(({ textContent }) => textContent === formatMessage({ id: 'common-action-yes' }))?.click();
  // A promise keeps its first result, so true also proves that the leaving device had not
  // answered.
  expect(await answer).toBe(true);
});
