/*
 * Lets the operator set up the power cycles and shows how many have passed and failed. The plan
 * lives in powerPlanAtom and not in the component, so each control writes its change there and the
 * view is drawn again from it. Only the list of serial ports is local state, filled through the
 * desktop bridge. The controls are disabled during a run. An emptied number field is stored as 0,
 * which findPlanFlaw then reports as below one.
 */
import { Select } from 'antd';
import { useEffect, useId, useState } from 'react';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { PanelRadio } from '../../../../kit/controls/smallControls';
import { logger } from '../../../foundation/logging/logger';
import { colon } from '../../../foundation/messages/colon';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { ProductionMessageType, writeProductionLog } from '../runner/productionLog';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { listNumberFields, type PowerPlan, powerPlanAtom } from './powerPlan';
import type { PowerCycles } from './powerTest';
import './power.css';

/**
 * Keyed by the number fields of the plan, so that a field from listNumberFields finds its label
 * directly.
 */
const LABELS = {
  count: 'production-power-by-count',
  intervalMinutes: 'production-power-test-powerCycleInterval',
  powerOnMinutes: 'production-power-test-powerOnInterval',
} as const satisfies Record<string, MessageId>;

async function listPorts(): Promise<string[]> {
  // In a plain browser there is no bridge. Every call below then gives undefined, and the function
  // ends with the logged failure and an empty list.
  const bridge = window.desktopBridge;
  let ports = await bridge?.handleGetComList();
  if (!Array.isArray(ports)) {
    // This starts another process at each call. So it is called only where there is none yet, or none that answers any
    // more.
    await bridge?.handleInitSerialPortWorker();
    ports = await bridge?.handleGetComList();
  }
  // An empty array counts as an answer: the worker runs, but no port is there. Only something that
  // is no array is reported as a failure.
  if (Array.isArray(ports)) return ports.map(({ path }: { path: string }) => path);
  const error = formatProductionText({ id: 'production-power-no-ports' });
  logger.error('[production] the serial ports cannot be listed', ports);
  writeProductionLog(formatProductionText({ id: 'production-power-test-logInitLoadFailed' }, { error }), {
    msgType: ProductionMessageType.failed,
  });
  return [];
}

/**
 * Merges one changed field into the newest plan in the atom, so the other fields keep their
 * values.
 */
const change = (part: Partial<PowerPlan>) => powerPlanAtom.set({ ...powerPlanAtom.get(), ...part });

/** What the operator chooses for the power cycles, and how many there have been. */
export function PowerPlanView({ state }: { state: PowerCycles | undefined }) {
  const format = useProductionText();
  const id = useId();
  const plan = useAtomValue(powerPlanAtom);
  const isRunning = useTestRun((run) => run.isRunning);
  const [ports, setPorts] = useState<readonly string[]>([]);
  // Cables are plugged in at any time, so the list is read again when it is opened.
  const refresh = () =>
    void listPorts().then((found) => {
      // The atom is read again below because the plan of this render may be old once the ports
      // arrive. A port chosen before stays, and with two or more found the operator has to choose.
      setPorts(found);
      // The only port is the one that the power controller is on.
      if (found.length === 1 && !powerPlanAtom.get().com) change({ com: found[0] });
    });
  // Runs once when the view appears, so that a single port is chosen without the list being
  // opened.
  useEffect(refresh, []);

  return (
    <div className="power-plan">
      <label htmlFor={`${id}-com`}>{format({ id: 'production-power-test-comList' })}</label>
      <Select
        id={`${id}-com`}
        data-field="com"
        disabled={isRunning}
        placeholder={format({ id: 'production-power-test-comPlaceholder' })}
        value={plan.com}
        options={ports.map((value) => ({ value, label: value }))}
        onOpenChange={(isOpen) => isOpen && refresh()}
        onChange={(com) => change({ com })}
      />
      <PanelRadio
        tabArray={['production-power-by-time', 'production-power-by-count']}
        clickedIndex={Number(plan.isByCount)}
        disabled={isRunning}
        onClick={(index) => change({ isByCount: index === 1 })}
      />
      {listNumberFields(plan).map((field) => (
        <div key={field} className="field">
          <span>{format({ id: LABELS[field] })}</span>
          <KitInputNumber
            aria-label={format({ id: LABELS[field] })}
            data-field={field}
            disabled={isRunning}
            value={plan[field]}
            suffix={format({ id: field === 'count' ? 'producrion-times' : 'production-power-minutes' })}
            onChange={(value) => change({ [field]: value === '' ? 0 : value })}
          />
        </div>
      ))}
      {state && (
        <p className="cycles">
          {format({ id: 'production-test-result-pass' })}
          {colon()}
          {state.passed} · {format({ id: 'production-test-result-fail' })}
          {colon()}
          {state.failed}
        </p>
      )}
    </div>
  );
}
