import { ownedBy } from '../../api/stores/owners';
import type { Release } from '../../device/screenRules/commonState';
import { createAtom } from '../../foundation/stores/atom';

/** The last presses that were to end a hold, such as freeze or preview, while some device has not followed. */
export const releasesAtom = ownedBy('project', createAtom<readonly Release[]>('releases', []));
