/*
 * Shows what the selected group shares beside what it could still share, and sends the operator's
 * choices to the devices. Ticks live in the link group store as lists of input ids by device, and
 * `batch` decides whether they may span several devices. Sharing checks the choice and sends it at
 * once, while withdrawing first puts it into `withdrawn`, which opens a question. Both go through
 * `sendEach`, which gathers the refusals by device. With an obstacle, only a warning and the
 * mapping remain.
 */
import { Alert } from 'antd';
import { useEffect, useMemo, useState } from 'react';
import { toast } from '../../../kit/toast/toast';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { nameRefusal, tellRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { useProjectEnd } from '../../device/hooks/useProjectEnd';
import { findShareObstacle } from '../../device/link/findShareObstacle';
import { useSharedLinkInterfaces } from '../../device/link/linkedInterfaces';
import { handleDeleteLinkSource, shareLinkSources } from '../../device/link/linkGroupCommands';
import { type LinkSourceEntry, useLinkGroupStore } from '../../device/link/linkGroupStore';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { isRuntimeIn, PRO_CONSOLE_RUNTIMES } from '../../foundation/config/runtimeGroups';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { toIpNumber } from '../../foundation/utils/toIpNumber';
import { LinkMappingPanel } from './LinkMappingPanel';
import { LinkSourcePanel } from './LinkSourcePanel';
import { SharedOnAir } from './SharedOnAir';
import { useLinkGroupSources } from './useLinkGroupSources';

interface LinkSourceContentProps {
  /** What keeps the devices from sharing their inputs. */
  obstacle: string | undefined;
  onEditGroup(): void;
}

/** The action for which sources of both devices are being chosen. */
type Batch = 'add' | 'delete';

/**
 * Input ids by the `sn` of their device.
 */
type Chosen = Readonly<Record<string, readonly number[]>>;

/** The lists of what the selected group shares, and of what it could share. */
export function LinkSourceContent({ obstacle, onEditGroup }: LinkSourceContentProps) {
  const formatMessage = useFormatMessage();
  useLinkGroupSources(!obstacle);
  const { linkInfo, deviceSNList } = useLinkGroupStore(({ selectedLinkInfo }) => selectedLinkInfo);
  const sourceListGroup = useLinkGroupStore((state) => state.sourceListGroup);
  const selected = useLinkGroupStore(({ selectedLinkSource }) => selectedLinkSource);
  const select = useLinkGroupStore(({ setSelectedLinkSource }) => setSelectedLinkSource);
  const sharedInputs = useSharedLinkInterfaces(deviceSNList);
  const [batch, setBatch] = useState<Batch>();
  // What the open question is about, kept apart from the ticks so that later ticking does not
  // change it. The question is open while this is set.
  const [withdrawn, setWithdrawn] = useState<Chosen>();
  const [expandedSn, setExpandedSn] = useState<string>();

  // `toSorted` gives a new array, so the list in the store keeps its own order.
  const entries = useMemo(() => sourceListGroup.toSorted((a, b) => compareIps(a.sn, b.sn)), [sourceListGroup]);
  const shared = entries.map(({ sn }) => ({ sn, inputs: sharedInputs.filter((input) => input.sn === sn) }));
  // Ids are unique only within a device, so `sn` is compared as well: if A shares its input 1,
  // input 1 of B still counts as local.
  const local = entries.map(({ sn, inputs }) => ({
    sn,
    // An input that is marked as shared but has reached nobody can be shared again.
    inputs: inputs.filter(
      ({ interfaceId }) => !sharedInputs.some((one) => one.sn === sn && one.interfaceId === interfaceId),
    ),
  }));

  // The first device of another group is unfolded.
  useEffect(() => setExpandedSn(deviceSNList.toSorted(compareIps)[0]), [linkInfo.linkId]);

  // Starting, switching and ending a batch each drop the ticks, so those made for sharing are
  // never carried over into withdrawing.
  function startBatch(next: Batch | undefined): void {
    setBatch(next);
    select({});
  }

  // The same ids may be other inputs in the next project.
  useProjectEnd(deviceSNList, () => {
    startBatch(undefined);
    setWithdrawn(undefined);
  });

  /** Ends a batch after its answer. What the operator has ticked since then stays, maybe that of another group. */
  function endBatch(sent: Chosen): void {
    // Each change of the ticks stores a new object, so identity shows whether anything was ticked
    // after the request went out, even if the ids are equal.
    if (useLinkGroupStore.getState().selectedLinkSource === sent) startBatch(undefined);
  }

  function choose(sn: string, ids: readonly number[]): void {
    // With [1] ticked on A, ticking [2] on B gives both in a batch. Outside a batch the ticks of A
    // are dropped, so only one device has any.
    select(batch ? { ...selected, [sn]: ids } : { [sn]: ids });
  }

  // The check gets every device of the group, with an empty list for one that has nothing chosen,
  // and not only those in `chosen`.
  const findObstacle = (chosen: Chosen) =>
    findShareObstacle(
      linkInfo.mode,
      sourceListGroup.map(({ sn, inputs }) => ({ sn, inputs, ids: chosen[sn] ?? [] })),
      formatMessage,
    );

  async function share(chosen: Chosen): Promise<void> {
    // This obstacle is about the chosen inputs, unlike the prop of the same name, which is about
    // the devices.
    const obstacle = findObstacle(chosen);
    if (obstacle) {
      toast.warning(obstacle);
      return;
    }
    // Taken before the wait. Read afterwards, it would always match the store, and newer ticks
    // would be thrown away.
    const ticked = useLinkGroupStore.getState().selectedLinkSource;
    const refusals = await sendEach(chosen, shareLinkSources);
    for (const { sn, failure } of refusals) tellRefusal(sn, failure);
    // After a refusal the batch and its ticks stay, so the operator can try again.
    if (refusals.length === 0) endBatch(ticked);
  }

  // Gives the text of the refusals for the dialog, or undefined once no device has refused.
  async function withdraw(): Promise<string | undefined> {
    const ticked = useLinkGroupStore.getState().selectedLinkSource;
    const refusals = await sendEach(withdrawn ?? {}, (ids, sn) =>
      handleDeleteLinkSource(ids, InterfaceCategory.Input, sn),
    );
    if (refusals.length === 0) {
      endBatch(ticked);
      return undefined;
    }
    // Another try is about the devices that have refused, and no longer about the others. A closed question stays so.
    const rest = Object.fromEntries(refusals.map(({ sn }) => [sn, withdrawn?.[sn] ?? []]));
    // If A agrees and B refuses, only B's ids are left for the next try. The comparison keeps a
    // question that was closed or replaced meanwhile from being overwritten.
    setWithdrawn((asked) => (asked === withdrawn ? rest : asked));
    return refusals.map(({ sn, failure }) => nameRefusal(sn, failure)).join('\n');
  }

  const mapping = <LinkMappingPanel onEditGroup={onEditGroup} isEditable={!obstacle} />;
  // Both panels share one unfolded device and one set of ticks, so unfolding a device in one of
  // them does so in the other.
  const panel = { expandedSn, onExpand: setExpandedSn, selected, onSelect: choose };
  return (
    <div
      className="link-content"
      data-consistent={!obstacle}
      data-wide={isRuntimeIn(PRO_CONSOLE_RUNTIMES, ConfigManage.getCfg()?.runtime)}
    >
      {obstacle && <Alert type="warning" showIcon title={obstacle} />}
      {obstacle ? (
        mapping
      ) : (
        <div className="panels">
          <LinkSourcePanel
            {...panel}
            kind="shared"
            entries={shared}
            isBatch={batch === 'delete'}
            onBatch={(isOn) => startBatch(isOn ? 'delete' : undefined)}
            onAct={setWithdrawn}
          />
          <div className="right">
            {mapping}
            <LinkSourcePanel
              {...panel}
              kind="local"
              entries={local}
              isBatch={batch === 'add'}
              obstacle={batch === 'add' ? findObstacle(selected) : undefined}
              onBatch={(isOn) => startBatch(isOn ? 'add' : undefined)}
              onAct={share}
            />
          </div>
        </div>
      )}
      {withdrawn && (
        <ActionDialog titleId="common-header-tips" isDangerous act={withdraw} onClose={() => setWithdrawn(undefined)}>
          <p>{formatMessage({ id: 'link-confirm-delete-source' })}</p>
          <SharedOnAir snList={deviceSNList} chosen={withdrawn} />
        </ActionDialog>
      )}
    </div>
  );
}

/** Sends one request to each device that has anything chosen, and gives those that refused. */
async function sendEach(
  chosen: Chosen,
  send: (ids: readonly number[], sn: LinkSourceEntry['sn']) => Promise<Failure | undefined>,
) {
  // The requests run side by side, and a refusal is a returned value, so it does not hold up the
  // other device. An empty list sends nothing and counts as success: `{ A: [1], B: [] }` makes one
  // request. A `send` that throws would reject the whole call.
  const outcomes = await Promise.all(
    Object.entries(chosen).map(async ([sn, ids]) => ({
      sn,
      failure: ids.length > 0 ? await send(ids, sn) : undefined,
    })),
  );
  // Devices without a failure are dropped, so an empty result means that nobody has refused.
  return outcomes.flatMap(({ sn, failure }) => (failure ? [{ sn, failure }] : []));
}

/**
 * Orders devices by the numeric value of their IP. Compared as text, a last part of 10 would come
 * before 9.
 */
const compareIps = (a: string, b: string) =>
  toIpNumber(readDeviceBaseInfo(a)?.ip) - toIpNumber(readDeviceBaseInfo(b)?.ip);
