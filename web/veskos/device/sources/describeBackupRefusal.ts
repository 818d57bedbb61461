import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { formatMessage } from '../../foundation/messages/lookup';

/**
 * Says why a device has refused a change of its backups. Keying does not go with cut and fill, of which the device's own
 * words tell too little.
 */
export const describeBackupRefusal = (failure: Failure): string =>
  failure.code === ReplyCode.backupAgainstCutFill
    ? formatMessage({ id: 'cut-fill-cutout-for-bakcup-tip' })
    : describeRefusal(failure);
