import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { rateLimit } from '../../../../common/rateLimit';
import { useKitSetting } from '../../../../kit/config/kitSettings';
import { useConfig } from '../../../../kit/config/useConfig';
import { useSteady } from '../../../../kit/form/useSteady';
import { PROJECT_REPLACING_STATES } from '../../../../veskos/foundation/enums/device';
import { usePageRuntime } from '../../../locale/PageRuntime';
import { useFormatMessage } from '../../../messages/lookup';
import { InterfaceType } from '../../../model/enums';
import type { InputEchoParams } from '../../../sources/cards/describeSignal';
import { InputSourceGroupList } from '../../../sources/list/InputSourceGroupList';
import type { SignalMenuSlot } from '../../../sources/model/signalRecords';
import { createSourceListStore, type SourceListStore } from '../../../sources/model/sourceListStore';
import type { RegionProps } from '../regionProps';
import { dragSource, dropSource } from '../sourceDrag';
import { useSwitcherStore } from '../switcher/switcherStore';
import { createGroup, deleteGroup, editGroup } from './changeGroups';
import { describeSources } from './describeSources';
import { listEchoParams } from './echoParams';
import { findStreamInput } from './findStreamInput';
import { SourceMenu } from './SourceMenu';
import { StreamPortDialog } from './StreamPortDialog';

/** How often the list follows the switcher, whose signals may change hundreds of times a second. */
const FEED_EVERY_MS = 100;

/** The types of connectors whose sources can look selected. */
const SELECTABLE_TYPES = Object.values(InterfaceType).filter((type) => typeof type === 'number');

/** Keeps the list like the switcher, for as long as it is shown. */
function useFeed(list: SourceListStore): void {
  const formatMessage = useFormatMessage();
  const messages = useKitSetting('messages');
  // Descriptions have the names of cards in English and Chinese only.
  const locale = useConfig().locale.startsWith('zh') ? 'zh-CN' : 'en-US';
  useEffect(() => {
    const show = rateLimit(
      () => list.setState(describeSources(useSwitcherStore.getState(), { formatMessage, locale })),
      FEED_EVERY_MS,
    );
    show();
    const stop = useSwitcherStore.subscribe((state, old) => {
      const isNews = (['interfaces', 'origins', 'groups', 'cameras', 'backups', 'description'] as const).some(
        (field) => state[field] !== old[field],
      );
      if (isNews || state.device?.subcards !== old.device?.subcards) show();
    });
    return () => {
      stop();
      show.cancel();
    };
  }, [list, formatMessage, messages, locale]);
}

/**
 * Gives all live pictures. The list stays the same while the streams do, although the signals of the devices come and
 * go.
 */
function useEchoParams(): readonly InputEchoParams[] {
  const device = useSwitcherStore((state) => state.device);
  const streams = useSwitcherStore((state) => state.streams);
  const origins = useSwitcherStore((state) => state.origins);
  const isVirtual = useSwitcherStore((state) => state.isVirtual);
  const echoChoices = useSwitcherStore((state) => state.echoChoices);
  return useSteady(listEchoParams({ device, streams, origins, isVirtual, echoChoices }));
}

/** Names the switcher's project. The name also changes while a file or a backup replaces the project. */
const useProjectKey = (): string =>
  useSwitcherStore(({ device }) =>
    device ? `${device.projectInfo.identify} ${PROJECT_REPLACING_STATES.includes(device.status)}` : '',
  );

/** Lists the sources of the switcher, in its own groups and in those of the operator. */
export function SourceListRegion({ obstacle, isBig }: RegionProps) {
  const runtime = usePageRuntime();
  const [list] = useState(createSourceListStore);
  const inputEchoParams = useEchoParams();
  const projectKey = useProjectKey();
  const [portId, setPortId] = useState<number>();
  const makeMenu = useCallback<SignalMenuSlot<ReactNode>>(({ signal }) => {
    const input = findStreamInput(signal, useSwitcherStore.getState().interfaces);
    return input && <SourceMenu signal={signal} onNetwork={() => setPortId(input.interfaceId)} />;
  }, []);

  useFeed(list);

  return (
    <section className="source-list-region">
      <InputSourceGroupList
        store={list}
        panelStyle={isBig ? 'big' : runtime === 'pc' ? 'default' : 'console'}
        inputSourceListDisabled={Boolean(obstacle)}
        showBackup
        defaultAllExpanded
        supportSelectedInterfaceType={SELECTABLE_TYPES}
        inputEchoParams={inputEchoParams}
        projectKey={projectKey}
        onSignalDrag={(point, signal) => dragSource(signal, point)}
        onSignalDragStop={(point, signal) => dropSource(signal, point)}
        onCreateGroupConfirm={createGroup}
        onEditGroupConfirm={editGroup}
        onGroupDelete={(groupId) => void deleteGroup(groupId)}
      >
        {makeMenu}
      </InputSourceGroupList>
      {portId !== undefined && (
        <StreamPortDialog key={portId} interfaceId={portId} obstacle={obstacle} onClose={() => setPortId(undefined)} />
      )}
    </section>
  );
}
