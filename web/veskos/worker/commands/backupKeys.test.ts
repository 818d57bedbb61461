import { expect, test } from 'vitest';
import { startCommandWorker } from '../../../../tests/support/commandWorker';
import { InputCommandCode } from '../../foundation/enums/commands';
import { BizDataTag } from '../../foundation/enums/messages';
import { LINKED_SOURCE_TYPE, SourceLinkMode } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { WorkerMessageType } from '../protocol';

test('the page hears from which input a linked crop is cut, also where the desk leaves it out', () => {
  const { press, posted, tell } = startCommandWorker();
  const linked = { interfaceId: 21, linkInfo: { isLink: SourceLinkMode.link }, crops: [{ cropId: 11 }] };
  tell(BizDataTag.deviceManager, { interfaceList: [{ sn: 'A', data: [linked as InterfaceRecord] }] });
  const source = { id: 11, type: LINKED_SOURCE_TYPE, deviceSN: 'A' };
  press(InputCommandCode.backupSwitch, { payload: source });
  expect(posted).toContainEqual({ type: WorkerMessageType.BackupKey, payload: { ...source, parentId: 21 } });
});
