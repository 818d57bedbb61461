import { useEffect, useRef } from 'react';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { colon } from '../../foundation/messages/colon';
import { INTERFACE_TYPE_NAME } from '../../foundation/tables/interfaceTypeNames';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { Connector } from './connectors';
import { dragConnector } from './dragConnector';
import { dropConnector } from './dropConnector';
import { formatConnectorSize } from './outputTiming';

interface ConnectorChipProps {
  connector: Connector;
  /** The guid of the current screen. */
  guid: string;
  usedBy: ScreenRecord | undefined;
}

/**
 * A connector in the bar, which can be dragged onto a screen. Enter adds it to the current one. A click does nothing:
 * it is too easily made in a show.
 */
export function ConnectorChip({ connector, guid, usedBy }: ConnectorChipProps) {
  const formatMessage = useFormatMessage();
  const cancelDrag = useRef<() => void>(undefined);
  useEffect(() => () => cancelDrag.current?.(), []);

  const { alias, name, size, isSplit, isPulledOut } = connector;
  const typeName = INTERFACE_TYPE_NAME[connector.type];
  const split = isSplit && formatMessage({ id: 'Interface-workMode-split' });
  const measures = [split, formatConnectorSize(size, isSplit)].filter(Boolean).join(colon());
  const use = usedBy && formatMessage({ id: 'output-editor-used-by' }, { screenName: usedBy.name });
  const warning = isPulledOut && formatMessage({ id: 'output-editor-card-out' });
  return (
    <button
      type="button"
      className="connector-chip"
      data-connector={bottomInterfaceKey(connector)}
      data-use={usedBy ? (usedBy.guid === guid ? 'here' : 'elsewhere') : 'free'}
      data-missing={isPulledOut}
      title={[name !== alias && name, `${alias} · ${typeName ?? ''}`, measures, use, warning]
        .filter(Boolean)
        .join('\n')}
      onPointerDown={({ nativeEvent }) => {
        cancelDrag.current = dragConnector(nativeEvent, connector);
      }}
      onClick={({ detail: pointerClicks }) => pointerClicks === 0 && void dropConnector({ guid, connector })}
    >
      <b>{alias}</b>
      <span>{warning || usedBy?.name || split || typeName}</span>
    </button>
  );
}
