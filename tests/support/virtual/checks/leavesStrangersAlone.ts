import { A } from '../../showBench';
import type { MakeCheck } from '../Stage';
import { isRoutine } from '../virtualService';

/** Requests that change a show. */
const CHANGE = /^(PUT|POST|DELETE) (layers|screen|preset|vexhub.(layers|screen|preset))\b/;
/** What the page may still take off a device that it leaves, or put on air again. */
const FAREWELL = /cutout.color|test-pattern|select|switch-effect|osd.component/;
/** No page can know of what another console has done in the last moment. */
const UNSEEN_MS = 150;

/** What an operator has begun ends with the project. Devices that have left it belong to somebody else. */
export const leavesStrangersAlone: MakeCheck = ({ report, device, losesReports, isConnected }) => {
  const isStranger = () => device(A).baseInfo.projectInfo.identify === '';
  let strangeSinceMs = Infinity;
  /** Whether the page may hear of it too late, or never. */
  let isBlind = false;
  return {
    onStep({ name }) {
      isBlind ||= losesReports() || name === 'lateReports' || name === 'staleReports';
    },
    onChange() {
      if (!isStranger()) strangeSinceMs = Infinity;
      else if (strangeSinceMs === Infinity) strangeSinceMs = performance.now();
    },
    onArrival(name, _body, sentAtMs) {
      if (!CHANGE.test(name) || isRoutine(name) || FAREWELL.test(name)) return;
      // Without a connection the page hears of nothing, and BLACK and the like go on.
      if (isStranger() && !isBlind && isConnected() && sentAtMs - strangeSinceMs > UNSEEN_MS)
        report('a device that has left the project is changed', { name });
    },
  };
};
