import { Tooltip } from 'antd';
import { useKitMessage } from '../../config/useKitMessage';
import { KitButton, type KitButtonProps, KitCollapse, type KitCollapseProps } from '../../controls/buttonAndCollapse';
import { KitIcon } from '../../controls/iconFont';
import { Shelf, Specimen } from '../Specimen';

const BUTTONS: Record<string, KitButtonProps> = {
  default: {},
  primary: { type: 'primary' },
  danger: { type: 'primary', danger: true },
  'quiet danger': { danger: true },
  text: { type: 'text' },
  link: { type: 'link' },
  add: { iconType: 'addLine' },
  loading: { type: 'primary', loading: true },
  change: { changeBtn: true },
  breathing: { type: 'primary', breathe: true },
  'icon only': { icon: <KitIcon type="icon-shanchu" />, 'aria-label': 'Delete', children: null },
};

const COLLAPSES: Record<string, KitCollapseProps> = {
  middle: {},
  'large, arrow right': { size: 'large', expandIconPosition: 'right' },
  'small, no border': { size: 'small', bordered: false },
  'ghost, accordion': { ghost: true, accordion: true },
};

export default function Buttons() {
  const text = useKitMessage()('button.save');
  return (
    <>
      <Shelf title="Button">
        {Object.entries(BUTTONS).map(([label, props]) => (
          <Specimen key={label} label={label}>
            <KitButton children={text} {...props} />
          </Specimen>
        ))}
      </Shelf>
      <Shelf title="Disabled button">
        {Object.entries(BUTTONS).map(([label, props]) => (
          <Specimen key={label} label={`${label}, off`}>
            <Tooltip title="The device is offline.">
              <KitButton disabled children={text} {...props} />
            </Tooltip>
          </Specimen>
        ))}
      </Shelf>
      <Shelf title="Collapse">
        {Object.entries(COLLAPSES).map(([label, props]) => (
          <Specimen key={label} label={label} widthPx={260}>
            <KitCollapse defaultActiveKey="position" {...props}>
              <KitCollapse.Panel key="position" header="Position and size">
                1600 × 800 at 240, 144
              </KitCollapse.Panel>
              <KitCollapse.Panel key="border" header="Border and shadow of all selected layers" extra="3">
                4 px, white
              </KitCollapse.Panel>
              <KitCollapse.Panel key="keying" header="Keying" disabled />
            </KitCollapse>
          </Specimen>
        ))}
      </Shelf>
    </>
  );
}
