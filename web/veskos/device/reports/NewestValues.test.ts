import { expect, test } from 'vitest';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { NewestValues } from './NewestValues';

test('an entry that was put before others stays there when an older report comes late', () => {
  const values = new NewestValues();
  const [onAir, next] = [{ id: 1 }, { id: 2 }];
  const seq = tagSequence.next(Tag.screenTakeTag);
  values.noteChange([onAir], [next, onAir]);
  const late = { tag: Tag.screenTakeTag, seq, by: 'this console' } as const;
  expect(values.takeIn([next, onAir], [onAir], late)).toEqual([next, onAir]);
});
