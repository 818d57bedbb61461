import { expect, test } from 'vitest';
import type { AlertRecord } from '../../foundation/stores/alerts';
import { splitChips } from './chipOverflow';
import { listShownAlerts } from './shownAlerts';

test.for([
  [undefined, 2, 'ab', 'cd'],
  ['d', 2, 'ad', 'bc'],
  ['c', 0, 'c', 'abd'],
  ['b', 9, 'abcd', ''],
] as const)('with %s entered and room for %i, the bar shows %s', ([entered, room, shown, hidden]) => {
  expect(splitChips([...'abcd'], entered, room)).toEqual({ shown: [...shown], hidden: [...hidden] });
});

test('the bar shows the alerts of this project and this page that were not put away', () => {
  const alerts = Object.entries({
    everywhere: {},
    hidden: { isShow: false },
    own: { projectId: 'P1', showPage: ['/editor', '/device'] },
    otherProject: { projectId: 'P2' },
    otherPage: { showPage: ['/editor'] },
  }).map(([id, fields]) => ({ id, isShow: true, ...fields }) as AlertRecord);
  expect(listShownAlerts(alerts, 'P1', '/device').map(({ id }) => id)).toEqual(['everywhere', 'own']);
});
