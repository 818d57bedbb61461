/*
 * Shows the small controls of the kit, shelf by shelf, with most variants kept as props or
 * elements under their labels. Handlers of different shelves write to one common list of reports,
 * which stands at the end of the page. Switches and most selects start from a default and keep
 * their own choice, whereas the first row of tabs is driven by the state held here.
 */
import dayjs from 'dayjs';
import { useState } from 'react';
import {
  ClosableAlert,
  CustomSwitch,
  KitDatePicker,
  KitDivider,
  KitRangePicker,
  KitTimePicker,
  MixedSelect,
  PanelRadio,
  ProgressPanel,
  SelectWithSuffix,
  StateMark,
} from '../../controls/smallControls';
import { Shelf, Specimen, useReports } from '../Specimen';

/**
 * Each entry is spread into a switch before the common props, so it may only add what those do not
 * set. The switches share the values 1 for on and 0 for off.
 */
const SWITCHES = {
  off: {},
  on: { defaultChecked: true },
  mixed: { mixed: true },
  busy: { defaultChecked: true, loading: true },
  disabled: { disabled: true },
  'disabled, on': { disabled: true, defaultChecked: true },
};
/**
 * `as const` keeps the literal names; as plain strings they would be too wide for a prop that
 * takes only certain tones.
 */
const TONES = ['good', 'active', 'attention', 'error', 'quiet'] as const;
const RATES = ['50', '59.94', '60'].map((rate) => ({ value: rate, label: rate }));
/**
 * The value of the group differs from its title, while the values of the leaves are the same as
 * their titles. A default such as 'Camera 1' must match a value.
 */
const SOURCES = [
  {
    value: 'cameras',
    title: 'Cameras',
    children: ['Camera 1', 'Camera 2'].map((name) => ({ value: name, title: name })),
  },
  { value: 'Slides', title: 'Slides' },
];
const TABS = ['button.edit', 'button.copy', { val: 'button.delete', icon: 'icon-shanchu', isIconFont: true }];
/**
 * A fixed day keeps the page the same on every run. It has no time of day, so the time picker
 * starts at midnight. Sharing it is possible because dayjs objects do not change: `add` returns a
 * new one for the end of the range.
 */
const DAY = dayjs('2025-03-14');

export default function SmallControls() {
  const [report, reports] = useReports();
  const [tab, setTab] = useState(0);
  // JSON keeps the type visible in the report: the text "60" appears with quotes and the switch
  // value 1 without.
  const onChange = (value: unknown) => report(JSON.stringify(value));
  // Common props of the rate selects. They are spread first, so a variant can add to them or
  // replace them.
  const rate = { options: RATES, suffix: 'Hz', 'aria-label': 'Frame rate', onChange };
  const source = { treeData: SOURCES, treeDefaultExpandAll: true, 'aria-label': 'Source', onChange };
  // The pickers for dates and times have no handler, so they add nothing to the reports. 'disabled
  // select' has a fixed `value` where 'with unit' has only a default.
  const selects = {
    'with unit': <SelectWithSuffix {...rate} defaultValue="60" allowClear />,
    'mixed select': <SelectWithSuffix {...rate} mixed />,
    'mixed tags': <SelectWithSuffix {...rate} mixed mode="tags" />,
    'disabled select': <SelectWithSuffix {...rate} value="50" disabled />,
    tree: <MixedSelect {...source} defaultValue="Camera 1" />,
    'mixed tree': <MixedSelect {...source} mixed showSearch />,
    'mixed checks': <MixedSelect {...source} mixed treeCheckable />,
    date: <KitDatePicker aria-label="Day" defaultValue={DAY} />,
    'no date': <KitDatePicker aria-label="Day" />,
    time: <KitTimePicker aria-label="Time" defaultValue={DAY} />,
  };

  return (
    <>
      <Shelf title="State">
        {TONES.map((tone) => (
          <Specimen key={tone} label={tone}>
            <StateMark tone={tone}>Stage left</StateMark>
          </Specimen>
        ))}
      </Shelf>
      <Shelf title="Switch">
        {Object.entries(SWITCHES).map(([label, props]) => (
          <Specimen key={label} label={label}>
            <CustomSwitch {...props} aria-label="Border" checkedValue={1} uncheckedValue={0} onChange={onChange} />
          </Specimen>
        ))}
      </Shelf>
      <Shelf title="Selects and dates">
        {Object.entries(selects).map(([label, select]) => (
          <Specimen key={label} label={label} widthPx={200}>
            {select}
          </Specimen>
        ))}
        <Specimen label="range" widthPx={300}>
          <KitRangePicker defaultValue={[DAY, DAY.add(3, 'day')]} />
        </Specimen>
      </Shelf>
      <Shelf title="Tabs">
        <Specimen label="tabs">
          <PanelRadio
            tabArray={TABS}
            clickedIndex={tab}
            isShowUsedArray={[1]}
            onClick={(index) => {
              // The row of tabs shows `clickedIndex`, so the click must be stored here for the
              // choice to move.
              setTab(index);
              report(`tab ${index}`);
            }}
          />
        </Specimen>
        <Specimen label="narrow tabs" widthPx={240}>
          <PanelRadio tabArray={['Base', 'Effect', 'Advanced', 'Keying']} defaultIndex={2} />
        </Specimen>
        <Specimen label="disabled tabs">
          <PanelRadio tabArray={TABS} clickedIndex={0} disabled onClick={onChange} />
        </Specimen>
      </Shelf>
      <Shelf title="Progress and notes">
        <Specimen label="running" widthPx={280}>
          <ProgressPanel
            tipTxt="Importing pictures to the main processor"
            percent={42.7}
            onCancel={() => report('cancel')}
          />
        </Specimen>
        <Specimen label="complete" widthPx={280}>
          <ProgressPanel tipTxt="Imported" percent={100} isHideCloseBtn />
        </Specimen>
        <Specimen label="failed" widthPx={280}>
          <ProgressPanel
            tipTxt="Interrupted"
            percent={60}
            failText="2 pictures were not imported."
            errorMessage="The device is full."
          />
        </Specimen>
        <Specimen label="note" widthPx={280}>
          <ClosableAlert message="Drag a connector onto the canvas." />
          <KitDivider />
        </Specimen>
      </Shelf>
      <Specimen label="reports">{reports}</Specimen>
    </>
  );
}
