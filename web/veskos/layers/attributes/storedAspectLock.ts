// The aspect lock that the operator chose last. New layers get it.
import { AspectLock } from '../../foundation/enums/layer';
import { DBManager } from '../../foundation/storage/dbManager';

const KEY = 'lockAspectRatio';

export const storeAspectLock = (locked: AspectLock) => DBManager.getInstance().setItem(KEY, locked);

export const readStoredAspectLock = async () =>
  (await DBManager.getInstance().getItem(KEY)) === AspectLock.lock ? AspectLock.lock : AspectLock.unlock;
