import { Radio } from 'antd';
import { useRef, useState } from 'react';
import { createQueue } from '../../../../common/createQueue';
import { isEqual } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { cancelledReply, type Failure } from '../../../api/client/serviceReply';
import { putScreenColorDynamicRange } from '../../../api/endpoints/screenOutput';
import { lasting, lastingOn } from '../../../api/stores/terms';
import { changeFields } from '../../../device/settings/changeFields';
import { DynamicRangeMode } from '../../../foundation/enums/colour';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { BrightnessAdjustMode, PlanOperation, PlanStrategyKind } from '../../../foundation/enums/schedule';
import type { PlanEntry, SchedulePlan } from '../../../foundation/types/schedule';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { describeOperation } from '../log/planLogRows';
import { PlanScope, splitPlan, toEdited } from '../planChanges';
import { checkPlanDuplicates, describeDuplicate, findNextDay, getPlanLabel } from '../planRules';
import type { WallSchedule } from '../useWallSchedule';
import { haveCome, readBeside, readPlan, removeDays, sendPlans } from './changePlans';
import { HdrChoice, PlanEditor } from './PlanEditor';
import { findDraftFlaw, type PlanDraft, type PlanTarget, toDraft, toPlans } from './planDraft';

/** The task for which the dialog is open. An occurrence of a plan is named by its day. */
export type PlanTask =
  { kind: 'create'; draft: PlanDraft } | { kind: 'edit' | 'delete'; plan: SchedulePlan; date: string };

interface PlanTaskDialogProps {
  task: PlanTask;
  screen: ScreenRecord;
  wall: WallSchedule;
  onClose(): void;
}

/**
 * Changes plans one after the other. The dialog of a slow device can be closed before its answer, and a change that had
 * read the plan from before would give back the days that the first one takes.
 */
const inTurn = createQueue(lasting, cancelledReply());

/** The dialog for a plan. Where it repeats, the dialog first asks which days are meant. */
export function PlanTaskDialog({ task, screen, wall, onClose }: PlanTaskDialogProps) {
  const formatMessage = useFormatMessage();
  const [scope, setScope] = useState(PlanScope.this);
  const [isEditing, setEditing] = useState(task.kind === 'create' || (task.kind === 'edit' && !task.plan.repeat));
  const isChosen = useRef(false);
  /** What the last press of Save has sent. */
  const sent = useRef<{ draft: PlanDraft; entries: readonly PlanEntry[]; edited: readonly PlanEntry[] }>(undefined);
  if (task.kind === 'delete') {
    const { plan, date } = task;
    return (
      <ActionDialog
        titleId={plan.repeat ? 'delete-repeat-plan' : 'common-delete'}
        isDangerous
        act={() => inTurn(() => removeDays(plan, date, scope))}
        onClose={onClose}
      >
        <strong>{[getPlanLabel(plan), wall.namePart(plan)].filter(Boolean).join(' · ')}</strong>
        <p>{formatMessage({ id: 'plan-delete-confirm' })}</p>
        {plan.repeat && <ScopeChoice scope={scope} onChange={setScope} />}
      </ActionDialog>
    );
  }
  if (!isEditing) {
    return (
      <ActionDialog
        titleId="select-edit-scope"
        act={async () => {
          isChosen.current = true;
          return undefined;
        }}
        onClose={() => (isChosen.current ? setEditing(true) : onClose())}
      >
        <ScopeChoice scope={scope} onChange={setScope} />
      </ActionDialog>
    );
  }

  const old = task.kind === 'edit' ? task.plan : undefined;
  const whole = old ? { ...wall.whole, sn: old.sn, screenId: old.screenId } : wall.whole;
  // Lists the targets of the plan's own device, as a plan stays with the device that keeps it.
  const own = <Target extends { sn: string }>(list: readonly Target[]) =>
    list.filter(({ sn }) => !old || sn === old.sn);
  return (
    <PlanEditor
      initial={task.kind === 'create' ? task.draft : toDraft(toEdited(task.plan, task.date, scope))}
      isNew={!old}
      canRepeat={!old?.repeat || scope !== PlanScope.this}
      whole={whole}
      subScreens={own(wall.subScreens)}
      channels={own(wall.channels)}
      sensors={own(wall.sensors)}
      isHdr={wall.isHdr}
      save={(draft, choice) => {
        const isSame = lastingOn([whole, ...wall.subScreens, ...wall.channels].map(({ sn }) => sn));
        return inTurn(() => save(draft, choice, isSame));
      }}
      onClose={onClose}
    />
  );

  async function save(
    draft: PlanDraft,
    choice: HdrChoice | undefined,
    isSame: () => boolean,
  ): Promise<Failure | string | undefined> {
    const earlier = sent.current;
    if (earlier && isEqual(earlier.draft, draft) && (await haveCome(earlier.entries)))
      return finish(earlier.edited, choice, isSame);
    const flaw = await findDraftFlaw(draft);
    if (flaw) return flaw;
    const isRelay = draft.type === PlanStrategyKind.replay;
    const targets = (isRelay ? wall.channels : wall.subScreens).filter(({ key }) => draft.targets.includes(key));
    // A part of the wall is gone. Without it the plan would be about the whole wall.
    if (targets.length < draft.targets.length) {
      return formatMessage({ id: isRelay ? 'plan-log-error-relayInvalid' : 'plan-log-error-subScreenNotExist' });
    }
    const current = old && (await readPlan(old));
    if (old && !current) return formatMessage({ id: 'plan-gone' });
    const { exceptDates, endDate } = current?.repeat ?? {};
    // The days that another console has taken meanwhile stay free.
    const left = current && { exceptDates, ...(draft.endDate === old?.repeat?.endDate && { endDate }) };
    const edited = toPlans({ ...draft, ...left }, targets.length > 0 ? targets : [whole]);
    if (edited.some((plan) => lacksSensor(plan, wall.sensors))) {
      return formatMessage({ id: 'plan-log-error-lightProbeInvalid' });
    }
    // The hours and days of all these plans are the same.
    const nextDay = edited[0] && findNextDay(edited[0], wall.now);
    if (nextDay === undefined) return formatMessage({ id: 'plan-over' });
    const entries = task.kind === 'edit' && current ? splitPlan(current, task.date, scope, edited) : edited;

    const isOld = (plan: PlanEntry) => plan.sn === old?.sn && plan.id === old?.id;
    // What stays of the old plan comes first in the list. Only the new part is checked, since the rest was saved
    // before.
    const rest = entries.slice(0, entries.length - edited.length);
    const plans = await readBeside(edited, wall.plans);
    const others = plans.filter((plan) => !isOld(plan)).map((plan) => asKeptBy(whole, plan));
    const { isDuplicate, duplicateStrategies } = checkPlanDuplicates(
      entries.slice(rest.length),
      [...others, ...rest],
      nextDay,
    );
    if (isDuplicate) return describeDuplicate(duplicateStrategies);

    if (!isSame()) return cancelledReply();
    sent.current = { draft, entries, edited };
    return (await sendPlans(entries, !old)) ?? finish(edited, choice, isSame);
  }

  async function finish(edited: readonly PlanEntry[], choice: HdrChoice | undefined, isSame: () => boolean) {
    if (!isSame()) return cancelledReply();
    const operation = old ? PlanOperation.edit : PlanOperation.add;
    toast.success([...new Set(edited.map((plan) => describeOperation(plan, operation)))].join(' '));
    // The wall changes only for a plan that was taken.
    if (choice === HdrChoice.closeHdr) await closeHdr(screen);
    return undefined;
  }
}

/**
 * Gives a plan for the whole wall as if this device kept it. The wall may have had another main device when it was
 * made, and it dims the same cabinets all the same.
 */
function asKeptBy({ sn, screenId }: PlanTarget, plan: SchedulePlan): PlanEntry {
  const isForWhole = plan.brightnessStrategy && plan.brightnessStrategy.subScreenId === undefined;
  return isForWhole && plan.sn !== sn ? { ...plan, sn, screenId, id: undefined } : plan;
}

/** Whether a plan goes by a light sensor that its device does not have. A device reads its own sensors only. */
const lacksSensor = ({ sn, brightnessStrategy: light }: PlanEntry, sensors: WallSchedule['sensors']) =>
  light?.adjustMode === BrightnessAdjustMode.lightProbe &&
  !sensors.some((sensor) => sensor.sn === sn && sensor.id === light.lightSensorId);

function ScopeChoice({ scope, onChange }: { scope: PlanScope; onChange(scope: PlanScope): void }) {
  const formatMessage = useFormatMessage();
  return (
    <Radio.Group
      vertical
      aria-label={formatMessage({ id: 'select-edit-scope' })}
      value={scope}
      options={Object.values(PlanScope).map((value) => ({ value, label: formatMessage({ id: value }) }))}
      onChange={({ target }) => onChange(target.value)}
    />
  );
}

/** Ends HDR on the wall. Its main device passes that on, so no device is left with another picture than the others. */
async function closeHdr({ guid, sn, screenId }: ScreenRecord): Promise<void> {
  const entry = { screenId, colorDynamicRange: { preset: DynamicRangeMode.SDR } };
  await changeFields(sn, [DeviceReportTag.screenColorTag], () =>
    putScreenColorDynamicRange([entry], { sn, screenGuid: guid }),
  );
}
