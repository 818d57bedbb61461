import { isKitIconName, KIT_ICONS, KitIcon } from '../../controls/iconFont';
import { Shelf, Specimen } from '../Specimen';

export default function Icons() {
  return (
    <Shelf title="Icons by name">
      {Object.keys(KIT_ICONS)
        .filter(isKitIconName)
        .map((name) => (
          <Specimen key={name} label={name} widthPx={148}>
            <KitIcon type={name} fontSize={24} /> <KitIcon type={name} fontSize={16} />
          </Specimen>
        ))}
      <Specimen label="colourful">
        <KitIcon type="icon-Warning1" fontSize={24} colorful={['var(--attention)', 'var(--text)']} />
      </Specimen>
    </Shelf>
  );
}
