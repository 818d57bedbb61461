// Finds out on which screens a T-bar stands mid-way, since the preview is then partly on air. No report tells of that,
// so the service is asked.
import { keepIfEqual } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { isSuccess } from '../../../../veskos/api/client/serviceReply';
import { request } from '../../../client/request';
import { formatMessage } from '../../../messages/lookup';
import { useSwitcherStore } from './switcherStore';

const ASK_EVERY_MS = 1000;
const TBAR_END = 100;

/** Asks where T-bars stand. Without an answer, what was known before still holds. */
async function askForFades(screenGuids: readonly string[]): Promise<void> {
  const { device } = useSwitcherStore.getState();
  if (!device || screenGuids.length === 0) return;
  const reply = await request('GET vexhub/screen/tbar', { device, query: { screenGuids: [...screenGuids] } });
  if (!isSuccess(reply)) return;
  const fades = reply.data.list.flatMap(({ tBarInfos }) => tBarInfos ?? []);
  const isMidWay = (guid: string) =>
    fades.some(({ screenGuid, percent }) => screenGuid === guid && percent > 0 && percent < TBAR_END);
  useSwitcherStore.setState(({ device: now, fadingScreens: old }) => {
    const others = old.filter((guid) => !screenGuids.includes(guid));
    const next = [...others, ...screenGuids.filter(isMidWay)];
    return { fadingScreens: now?.sn === device.sn ? keepIfEqual(old, next) : old };
  });
}

/** Asks whether these previews are off air, before they are changed. Tells the operator why it gives false. */
export async function areOffAir(screenGuids: readonly string[]): Promise<boolean> {
  await askForFades(screenGuids);
  const { fadingScreens } = useSwitcherStore.getState();
  if (!screenGuids.some((guid) => fadingScreens.includes(guid))) return true;
  toast.error(formatMessage({ id: 'common-tbar-start' }));
  return false;
}

/** Asks again and again about the screen that is shown. Gives the function that ends it. */
export function followFades(): () => void {
  const timer = setInterval(() => {
    const { screenGuid, stage } = useSwitcherStore.getState();
    if (screenGuid && stage === 'ready') void askForFades([screenGuid]);
  }, ASK_EVERY_MS);
  return () => clearInterval(timer);
}
