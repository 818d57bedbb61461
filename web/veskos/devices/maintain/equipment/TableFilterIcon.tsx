import { Checkbox, Popover } from 'antd';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../../kit/controls/iconFont';

/** The mark in the header of a column that says whether only some of its values are shown. */
export const TableFilterIcon = ({ filtered }: { filtered: boolean }) => (
  <KitIcon type={filtered ? 'maintain-filter-icon' : 'maintain-filter-icon-offline'} />
);

interface ColumnFilterProps {
  /** The name of the column, for screen readers too. */
  label: string;
  options: readonly string[];
  /** The chosen values. An empty list lets every value through. */
  value: readonly string[];
  onChange(value: string[]): void;
}

/** The filter in the header of a column, which narrows the table to the rows with some of its values. */
export const ColumnFilter = ({ label, options, value, onChange }: ColumnFilterProps) => (
  <Popover
    trigger="click"
    arrow={false}
    placement="bottomLeft"
    content={
      <Checkbox.Group
        className="column-filter"
        options={[...options]}
        value={[...value]}
        onChange={(chosen) => onChange(chosen as string[])}
      />
    }
  >
    <KitButton
      type="text"
      size="small"
      aria-label={label}
      aria-pressed={value.length > 0}
      icon={<TableFilterIcon filtered={value.length > 0} />}
    />
  </Popover>
);
