/*
 * Fills one shelf with antd controls that are used directly, each in a labelled specimen. The
 * component keeps no state, so choices live inside the controls themselves. Two maps from label to
 * element, `small` and `large`, become specimens through the same kind of loop, and the large ones
 * also get a width of 280. The floating controls and the alerts stand between them and are written
 * out in the shelf.
 */
import {
  Alert,
  Checkbox,
  Dropdown,
  Empty,
  Input,
  message,
  Pagination,
  Popover,
  Radio,
  Spin,
  Table,
  Tabs,
  Tag,
  Tooltip,
  Tree,
} from 'antd';
import { KitButton } from '../../controls/buttonAndCollapse';
import { Shelf, Specimen } from '../Specimen';

const SCENES = ['PVW', 'PGM'];
const NAMES = ['Main wall', 'Side left', 'Side right'];
/**
 * Serves the table, the tabs and the menu alike. antd's table takes `key` as the row key by
 * default, which is why 'Side left' can name the row that is selected at the start.
 */
const ITEMS = NAMES.map((name) => ({ key: name, label: name }));
const NODES = NAMES.map((name) => ({ key: name, title: name }));
const COLUMNS = [{ title: 'Screen', dataIndex: 'label' }];

/** Shows controls that the kit does not wrap. Pages use them as they are, and the theme reaches them all the same. */
export default function ReadyMadeControls() {
  // A property name is both the visible label and the React key. With antd's default of ten
  // entries per page, the total of 30 makes three pages.
  const small = {
    checkboxes: <Checkbox.Group options={SCENES} defaultValue={['PVW']} />,
    radios: <Radio.Group options={SCENES} defaultValue="PVW" />,
    'radio buttons': <Radio.Group options={SCENES} defaultValue="PVW" optionType="button" buttonStyle="solid" />,
    'refused text': <Input status="error" placeholder="Name" />,
    tag: <Tag>BKG</Tag>,
    wait: <Spin />,
    pages: <Pagination total={30} />,
  };
  const large = {
    table: (
      <Table
        columns={COLUMNS}
        dataSource={ITEMS}
        pagination={false}
        rowSelection={{ defaultSelectedRowKeys: ['Side left'] }}
      />
    ),
    tree: (
      <Tree
        treeData={[{ key: 'all', title: 'Screens', children: NODES }]}
        defaultExpandAll
        defaultSelectedKeys={['Side left']}
        checkable
      />
    ),
    tabs: <Tabs items={ITEMS} />,
    empty: <Empty />,
  };
  // JSX drops the line breaks between elements, so the explicit spaces keep the floating buttons
  // apart.
  return (
    <Shelf title="Used without a wrapper">
      {Object.entries(small).map(([label, control]) => (
        <Specimen key={label} label={label}>
          {control}
        </Specimen>
      ))}
      <Specimen label="floating">
        <Tooltip title="Swaps preview and programme">
          <KitButton>Tooltip</KitButton>
        </Tooltip>{' '}
        <Popover title="Main wall" content="3840 × 1080" trigger="click">
          <KitButton>Pop-over</KitButton>
        </Popover>{' '}
        <Dropdown menu={{ items: ITEMS }} trigger={['click']}>
          <KitButton>Menu</KitButton>
        </Dropdown>{' '}
        <KitButton onClick={() => message.warning('The device is busy.')}>Toast</KitButton>
      </Specimen>
      {(['info', 'success', 'warning', 'error'] as const).map((type) => (
        <Specimen key={type} label={type} widthPx={280}>
          <Alert type={type} showIcon title="IN 1-3 lost its signal." />
        </Specimen>
      ))}
      {Object.entries(large).map(([label, control]) => (
        <Specimen key={label} label={label} widthPx={280}>
          {control}
        </Specimen>
      ))}
    </Shelf>
  );
}
