import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { getInterfaceOutputDisplay, postInterfaceOutputDisplay } from '../../api/endpoints/interfaceFiles';
import { ownedBy } from '../../api/stores/owners';
import { untilAnswered } from '../../device/reread/drawnAhead';
import { valueSetting } from '../../device/settings/valueSetting';
import { InterfaceType, SdiMatrixSourceType } from '../../foundation/enums/interface';
import { createAtom } from '../../foundation/stores/atom';
import type { SdiMatrixOutput, SdiMatrixSourceGroup } from '../../foundation/types/sdiMatrix';

interface SdiMatrix {
  sn: string;
  groups: readonly SdiMatrixSourceGroup[];
  list: readonly SdiMatrixOutput[];
}

/**
 * The SDI matrix of the device whose settings are open. No report tells of it, so it is read whenever they are opened.
 */
export const sdiMatrixAtom = ownedBy('device', createAtom<SdiMatrix | undefined>('sdi-matrix', undefined));

/** The device that was asked last. The answer of a slow one may come when the settings of another are open. */
let askedSn: string | undefined; // @owner request

/** Reads the matrix. Gives the failure, or nothing when it has worked. */
export async function loadSdiMatrix(sn: string): Promise<Failure | undefined> {
  askedSn = sn;
  // A reading that overtakes a change would bring the old value back.
  await untilAnswered([sn]);
  const before = findMatrix(sn)?.list;
  const reply = await getInterfaceOutputDisplay({ interfaceType: InterfaceType.SDI_12G }, { sn });
  if (!isSuccess(reply)) return reply;
  // What the operator has chosen meanwhile is newer than the answer.
  if (before && findMatrix(sn) && findMatrix(sn)?.list !== before) return loadSdiMatrix(sn);
  if (askedSn === sn) sdiMatrixAtom.set({ sn, groups: reply.data.groups, list: reply.data.list });
  return undefined;
}

const findMatrix = (sn: string) => {
  const matrix = sdiMatrixAtom.get();
  return matrix?.sn === sn ? matrix : undefined;
};

/** Finds what an output of the matrix shows. One that the device leaves out shows nothing. */
export const findShownSource = ({ list }: Pick<SdiMatrix, 'list'>, id: number): SdiMatrixOutput =>
  list.find(({ interfaceId }) => interfaceId === id) ?? {
    interfaceId: id,
    sourceType: SdiMatrixSourceType.Nothing,
    sourceId: 0,
  };

/** Lets outputs of the matrix show other sources. */
export const changeSdiSource = valueSetting<Pick<SdiMatrixOutput, 'sourceId' | 'sourceType'>>({
  // The settings of another device may be open by now.
  source: ([output]) => (output && findMatrix(output.sn) ? loadSdiMatrix(output.sn) : undefined),
  read({ sn, id }) {
    const matrix = findMatrix(sn);
    if (!matrix) return undefined;
    const { sourceId, sourceType } = findShownSource(matrix, id);
    return { sourceId, sourceType };
  },
  draw(edits) {
    for (const { sn, id, value } of edits) {
      const matrix = findMatrix(sn);
      if (!matrix) continue;
      const others = matrix.list.filter(({ interfaceId }) => interfaceId !== id);
      sdiMatrixAtom.set({ ...matrix, list: [...others, { interfaceId: id, ...value }] });
    }
  },
  send(edits, { sn }) {
    const body = edits.map(({ id, value }) => ({ interfaceId: id, ...value }));
    return postInterfaceOutputDisplay(body, { sn });
  },
});
