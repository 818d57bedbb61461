/*
 * Checks that a T-bar query carries its whole list of screens: two ids sent to one device must
 * give two entries, in the order asked.
 */
import { expect, test } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { getScreenTbar } from './screenCommands';

test('the T-bar query names every screen', async () => {
  const { target } = await connectPage();
  const { data } = await getScreenTbar({ screenGuids: ['SIM30006A-2', 'SIM30006B-2'] }, target('SIM30006A'));
  expect(data).toMatchObject({
    list: ['SIM30006A-2', 'SIM30006B-2'].map((screenGuid) => ({ tBarInfos: [{ screenGuid }] })),
  });
});
