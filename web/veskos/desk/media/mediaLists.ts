// The media servers and their cues, for the desk's keys that start them.
import { rateLimit } from '../../../common/rateLimit';
import { isSuccess } from '../../api/client/serviceReply';
import type { Query } from '../../api/contract/index';
import { deleteMediaMediaDelete, getMediaListDetail, getMediaListThumb } from '../../api/endpoints/videoStation';
import { logger } from '../../foundation/logging/logger';
import {
  cueListAtom,
  type MediaCue,
  type MediaServer,
  mediaListAtom,
  selectedMediaAtom,
} from '../../foundation/stores/deskAtoms';
import { useAtomValue } from '../../foundation/stores/useAtomValue';

export const sortByProgramIndex = <Cue extends MediaCue>(cues: readonly Cue[] = []): Cue[] =>
  structuredClone(cues.toSorted((a, b) => a.programIndex - b.programIndex));

export const sortByName = <Named extends { name: string }>(items: readonly Named[] = []): Named[] =>
  structuredClone(items.toSorted((a, b) => a.name.localeCompare(b.name)));

export const useSelectedMedia = () => [useAtomValue(selectedMediaAtom), selectedMediaAtom.set] as const;

export const setMedia = (list: readonly MediaServer[] | undefined): void => mediaListAtom.set(sortByName(list));

async function getMedia(): Promise<void> {
  const reply = await getMediaListThumb();
  if (isSuccess(reply)) setMedia(reply.data?.list.map((server) => ({ programs: [], ...server })));
}

async function deleteMideas(serverId: number): Promise<void> {
  const reply = await deleteMediaMediaDelete(serverId);
  if (isSuccess(reply)) setMedia(mediaListAtom.get().filter((server) => server.serverId !== serverId));
}

/** The known media servers, always in the order of their names. */
export const useMediaList = () => ({ mediaList: useAtomValue(mediaListAtom), getMedia, setMedia, deleteMideas });

function storeCues(cues: readonly MediaCue[] | undefined, line: string): void {
  const sorted = sortByProgramIndex(cues);
  logger.info(line, sorted);
  cueListAtom.set(sorted);
}

export const setCue = rateLimit((cues: readonly MediaCue[]) => storeCues(cues, '[media][_updateCueList] '));

async function getCue(query: Query<'GET vexhub/media/list-detail'>): Promise<void> {
  const reply = await getMediaListDetail(query);
  if (isSuccess(reply)) storeCues(reply.data?.list[0]?.programs, '[media][useGetCue.getCue] ');
}

/** The cues of the selected media server, always in their own order. */
export const useGetCue = () => ({ cueList: useAtomValue(cueListAtom), getCue, setCue });
