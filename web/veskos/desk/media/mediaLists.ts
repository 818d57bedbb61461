// The media servers and their cues, for the desk's keys that start them.
import { rateLimit } from '../../../common/rateLimit';
import { askBehindReports } from '../../api/changes/askBehindReports';
import { confirmChange } from '../../api/changes/confirmChange';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import type { Query } from '../../api/contract/index';
import { deleteMediaMediaDelete, getMediaListDetail, getMediaListThumb } from '../../api/endpoints/videoStation';
import { logger } from '../../foundation/logging/logger';
import { cueListAtom, mediaListAtom, selectedMediaAtom } from '../../foundation/stores/deskAtoms';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { MediaProgramRecord, MediaServerDetail } from '../../foundation/types/peripherals';

export const sortByProgramIndex = <Cue extends Pick<MediaProgramRecord, 'programIndex'>>(
  cues: readonly Cue[] = [],
): Cue[] => structuredClone(cues.toSorted((a, b) => a.programIndex - b.programIndex));

export const sortByName = <Named extends { name: string }>(items: readonly Named[] = []): Named[] =>
  structuredClone(items.toSorted((a, b) => a.name.localeCompare(b.name, undefined, { numeric: true })));

export const useSelectedMedia = () => [useAtomValue(selectedMediaAtom), selectedMediaAtom.set] as const;

export const setMedia = (list: readonly MediaServerDetail[] | undefined): void => mediaListAtom.set(sortByName(list));

/** Reads the media servers. Gives the refusal, if there was one. The list then stays as it was. */
async function getMedia(): Promise<Failure | undefined> {
  const reply = await askBehindReports(getMediaListThumb, mediaListAtom.get);
  if (!isSuccess(reply)) return reply;
  setMedia(reply.data?.list.map((server) => ({ programs: [], ...server })));
  return undefined;
}

/** Deletes a media server. Gives the refusal, if there was one. The server then stays in the list. */
async function deleteMideas(serverId: number): Promise<Failure | undefined> {
  const isGone = () => !mediaListAtom.get().some((server) => server.serverId === serverId);
  const failure = await confirmChange(deleteMediaMediaDelete([serverId]), getMedia, isGone);
  if (!failure) setMedia(mediaListAtom.get().filter((server) => server.serverId !== serverId));
  return failure;
}

/** Gives the known media servers, always in the order of their names. */
export const useMediaList = () => ({ mediaList: useAtomValue(mediaListAtom), getMedia, setMedia, deleteMideas });

function storeCues(cues: readonly MediaProgramRecord[] | undefined, line: string): void {
  const sorted = sortByProgramIndex(cues);
  logger.info(line, sorted);
  cueListAtom.set(sorted);
}

export const setCue = rateLimit((cues: readonly MediaProgramRecord[]) => storeCues(cues, '[media][_updateCueList] '));

async function getCue(query: Query<'GET vexhub/media/list-detail'>): Promise<Failure | undefined> {
  // Every report of a server renews the list, also one that tells only of its cues.
  const reply = await askBehindReports(() => getMediaListDetail(query), mediaListAtom.get);
  const selected = selectedMediaAtom.get();
  // The operator has gone on to another server, so the answer is dropped.
  if (selected && selected.serverId !== query.serverId) return undefined;
  if (!isSuccess(reply)) return reply;
  setCue.cancel();
  storeCues(reply.data?.list[0]?.programs, '[media][useGetCue.getCue] ');
  return undefined;
}

/**
 * Reads the media servers again, and the cues of the selected one: no report tells what happened during a lost
 * connection. Gives the refusal, if there was one.
 */
export async function readMediaAgain(): Promise<Failure | undefined> {
  const selected = selectedMediaAtom.get();
  const failure = await getMedia();
  const isListed = mediaListAtom.get().some(({ serverId }) => serverId === selected?.serverId);
  return failure || !selected || !isListed ? failure : getCue({ serverId: selected.serverId });
}

/** Forgets the cues of a server that is no longer selected, so that none of them is taken for one of the next. */
export function clearCues(): void {
  setCue.cancel();
  cueListAtom.set([]);
}

/** Gives the cues of the selected media server, always in their own order. */
export const useGetCue = () => ({ cueList: useAtomValue(cueListAtom), getCue, setCue });
