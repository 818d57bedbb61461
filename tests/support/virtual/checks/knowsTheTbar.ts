import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { leftBehindAtom } from '../../../../web/veskos/scenes/switching/leftBehind';
import { transitionsAtom } from '../../../../web/veskos/scenes/switching/transitions';
import { A, B } from '../../showBench';
import type { MakeCheck } from '../Stage';
import { listDifferences } from './listDifferences';

/**
 * At rest the page has the T-bar where the devices have it. One that has missed the end of a move may still be mid-way, and
 * does not count beside the rest of its screen as long as the page names it beside CUT.
 */
export const knowsTheTbar: MakeCheck = ({ device, report }) => ({
  atRest() {
    const { tbarPercent, screenEditSelectEdit, screenBlockList } = useEditorStore.getState();
    const left = leftBehindAtom.get();
    const shares = [A, B].flatMap((sn) =>
      device(sn).screenList.map(({ guid, tbar: { percent } }) => {
        return { guid, percent, isBehind: left.some((one) => one.sn === sn && one.guid === guid) };
      }),
    );
    const counting = shares.filter(
      ({ guid, isBehind }) => !isBehind || !shares.some((other) => other.guid === guid && !other.isBehind),
    );
    const findPercent = (list: typeof shares) => Math.max(0, ...list.map(({ percent }) => percent));
    const compare = (what: string, shown: unknown, real: unknown) => {
      const differences = listDifferences(shown, real);
      if (differences.length > 0) report(`at rest: ${what} differs`, differences);
    };
    // It moves the screens that were chosen, which may have gone by now. Others may have moved one that is not chosen.
    const chosen = counting.filter(({ guid }) => screenEditSelectEdit.selectScreenslist.includes(guid));
    compare('T-bar', tbarPercent, findPercent(tbarPercent > 0 ? counting : chosen));
    if (findPercent(counting) === 0) compare('transition', [screenBlockList, transitionsAtom.get()], [[], {}]);
  },
});
