/*
 * Draws a card for each KVM preset and, while the list is shorter than its limit, a button that
 * adds one. The ticks belong to the caller: a card reports only its own tick, and the view turns
 * that into the whole new list of ids. Cards are keyed by id, so a name that is being typed stays
 * with its preset when others come or go.
 */
import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { KVM_PRESET_LIMIT } from '../../../desk/media/kvmPresets';
import type { KvmPresetRecord } from '../../../foundation/types/peripherals';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { KvmPresetCard } from './KvmPresetCard';
import type { KvmPresetStore } from './kvmPresetStore';

interface KvmPresetListViewProps {
  kvmPresetList: readonly KvmPresetRecord[];
  presets: KvmPresetStore;
  /** The ticked presets in edit mode, and otherwise undefined. */
  ticked?: readonly number[];
  onTick(ids: readonly number[]): void;
}

/** The list of all KVM presets, with the tile that adds one. */
export function KvmPresetListView({ kvmPresetList, presets, ticked, onTick }: KvmPresetListViewProps) {
  const formatMessage = useFormatMessage();
  const [isAdding, setAdding] = useState(false);
  return (
    <div className="kvm-presets">
      {kvmPresetList.map((preset) => (
        <KvmPresetCard
          key={preset.id}
          preset={preset}
          presets={presets}
          isTicked={ticked?.includes(preset.id)}
          onTick={(isTicked) => {
            // The id is removed first in both cases, so ticking cannot enter it twice. With 3 and
            // 5 ticked, ticking 3 again gives 5, 3.
            const others = (ticked ?? []).filter((id) => id !== preset.id);
            onTick(isTicked ? [...others, preset.id] : others);
          }}
        />
      ))}
      {kvmPresetList.length < KVM_PRESET_LIMIT.max && (
        <KitButton
          className="add-preset"
          type="dashed"
          loading={isAdding}
          icon={<KitIcon type="icons-add" />}
          onClick={async () => {
            // The button shows that it is loading until the store has finished adding.
            setAdding(true);
            await presets.addKvm();
            setAdding(false);
          }}
        >
          {formatMessage({ id: 'kvm-setting-preset-name' })}
        </KitButton>
      )}
    </div>
  );
}
