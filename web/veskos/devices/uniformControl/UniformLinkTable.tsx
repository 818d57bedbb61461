import { StateMark } from '../../../kit/controls/smallControls';
import { DeviceLinkType, LinkNodeRole, PtpStatus } from '../../foundation/enums/synchronisation';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type UniformLinkRow, useUniformLinkTable } from './uniformLinkTable';

/** The height of every row. With it the lines between them need no measuring. */
const ROW_PX = 44;

const ROLES: Record<LinkNodeRole, MessageId> = {
  [LinkNodeRole.noNode]: 'uniform-control-not-led',
  [LinkNodeRole.majorNode]: 'device-main-node',
  [LinkNodeRole.slaveNode]: 'device-follow-node',
};

/** The table that shows how the devices are cascaded, and which of them follow the primary device. */
export function UniformLinkTable() {
  const formatMessage = useFormatMessage();
  const { tableData, linkShow } = useUniformLinkTable();
  if (!linkShow) return null;
  const posData = tableData.map(({ sn, nextLinkIp }, at) => {
    const target = tableData.findIndex(({ ip }) => ip === nextLinkIp);
    return { sn, top: (target - at) * ROW_PX + ROW_PX / 2, height: Math.abs(at - target) * ROW_PX };
  });
  return (
    <section className="relations">
      <h2>{formatMessage({ id: 'device-uniform-real-link' })}</h2>
      <ul style={{ gridAutoRows: ROW_PX }}>
        {tableData.map((record, at) => (
          // The place is the key, since the devices may name one of them twice.
          <li key={at} data-sn={record.sn} data-role={record.nodeInfo}>
            <UniformLinkCell text={record.deviceName} record={record} posData={posData} />
            <span className="quiet ellipsis">{record.ip}</span>
            <StateMark tone={record.ptpStatus === PtpStatus.locked ? 'good' : 'quiet'}>
              {formatMessage({ id: ROLES[record.nodeInfo ?? LinkNodeRole.noNode] })}
            </StateMark>
          </li>
        ))}
      </ul>
    </section>
  );
}

interface UniformLinkCellProps {
  text: string;
  record: UniformLinkRow;
  /** The lines that lead back to an upper row, each measured from the top of its own row. */
  posData: readonly { sn: string; top: number; height: number }[];
}

export function UniformLinkCell({ text, record, posData }: UniformLinkCellProps) {
  const { linkType, nodeInfo, sn } = record;
  const position = posData.find((entry) => entry.sn === sn);
  return (
    <span className="cell" data-link={DeviceLinkType[linkType]} data-led={Boolean(nodeInfo)}>
      <strong className="ellipsis" title={text}>
        {text}
      </strong>
      {linkType === DeviceLinkType.circleLink && position && position.height > 0 && (
        <i className="way-back" style={{ top: position.top, height: position.height }} />
      )}
    </span>
  );
}
