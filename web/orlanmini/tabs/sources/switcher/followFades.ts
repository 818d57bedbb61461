// Finds out on which screens a T-bar stands mid-way, since the preview is then partly on air. No report tells of that,
// so the service is asked.
import { keepIfEqual } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { type Failure, isSuccess } from '../../../../veskos/api/client/serviceReply';
import { request } from '../../../client/request';
import { describeRefusal } from '../../../messages/describeRefusal';
import { formatMessage } from '../../../messages/lookup';
import { useSwitcherStore } from './switcherStore';

const ASK_EVERY_MS = 1000;
const TBAR_END = 100;

/** Asks where T-bars stand. What was known before still holds after a failure, which this gives. */
async function askForFades(screenGuids: readonly string[]): Promise<Failure | undefined> {
  const { device } = useSwitcherStore.getState();
  if (!device || screenGuids.length === 0) return undefined;
  const reply = await request('GET vexhub/screen/tbar', { device, query: { screenGuids: [...screenGuids] } });
  if (!isSuccess(reply)) return reply;
  const fades = reply.data.list.flatMap(({ tBarInfos }) => tBarInfos ?? []);
  const isMidWay = (guid: string) =>
    fades.some(({ screenGuid, percent }) => screenGuid === guid && percent > 0 && percent < TBAR_END);
  useSwitcherStore.setState(({ device: now, fadingScreens: old }) => {
    const others = old.filter((guid) => !screenGuids.includes(guid));
    const next = [...others, ...screenGuids.filter(isMidWay)];
    return { fadingScreens: now?.sn === device.sn ? keepIfEqual(old, next) : old };
  });
  return undefined;
}

/** Asks whether these previews are off air, before they are changed. Tells the operator why it gives false. */
export async function areOffAir(screenGuids: readonly string[]): Promise<boolean> {
  const failure = await askForFades(screenGuids);
  const { fadingScreens } = useSwitcherStore.getState();
  const isFading = screenGuids.some((guid) => fadingScreens.includes(guid));
  // While a question waits in vain, a hand may have moved the T-bar. A switcher that refuses it knows of none.
  if (!isFading && !failure?.isUnanswered) return true;
  toast.error(isFading || !failure ? formatMessage({ id: 'common-tbar-start' }) : describeRefusal(failure));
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
