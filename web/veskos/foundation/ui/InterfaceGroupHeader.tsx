import { Tooltip } from 'antd';
import { KitIcon } from '../../../kit/controls/iconFont';
import './smallParts.css';

interface InterfaceGroupHeaderProps {
  /** The texts of the header in the operator's language. */
  header: { label: string; tooltip: string; extraText?: string };
}

/** The header of a group of connectors, with a help icon. */
export const InterfaceGroupHeader = ({ header: { label, tooltip, extraText } }: InterfaceGroupHeaderProps) => (
  <header className="interface-group-header">
    <span>{label}</span>
    <Tooltip title={tooltip} trigger={['hover', 'focus']}>
      <button type="button" aria-label={tooltip}>
        <KitIcon type="icon-a-Vectorweihu" />
      </button>
    </Tooltip>
    {extraText && <span className="quiet">{extraText}</span>}
  </header>
);
