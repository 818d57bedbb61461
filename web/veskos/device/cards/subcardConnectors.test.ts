/*
 * Checks when a multiviewer counts as choosing its own sources, by running the lookup on a small
 * description and one card.
 */
import { expect, it } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { ModelId } from '../../foundation/enums/device';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import type { SubcardRecord } from '../../foundation/types/device';
import { getThirteenSelectEightInfo } from './subcardConnectors';

const { main, copy } = ConnectorBackupRole;
const { online, pullOut } = SubcardOnlineState;

// The first row meets every condition, and each later row breaks just one: support, role, card
// state or model.
it.each([
  [ModelId.Tavik, 1, online, main, true],
  [ModelId.Tavik, 0, online, main, false],
  [ModelId.Morv, 1, online, copy, false],
  [ModelId.Morv, 1, pullOut, main, false],
  [ModelId.Fyrn3, 1, online, main, false],
])('model %i, support %i, card state %i, role %i: the multiviewer chooses: %s', (type, support, state, role, has) => {
  const feature = `<Features><MVRSource Support="${support}" SlotId="2" Connector="1"/></Features>`;
  const description = describedBy({ 'device/feature.xml': `<Device>${feature}</Device>` });
  // The feature names connector 1, so the varied role goes second. Connector 0 is always main, and
  // the copy row would fail if the lookup took the wrong one.
  const connectors = [main, role].map((workMode, index) => ({ index, workMode }));
  const subcardList = [{ slotId: 2, online: state, connectors }] as SubcardRecord[];
  expect(getThirteenSelectEightInfo({ type, subcardList }, description).have13Select8).toBe(has);
});
