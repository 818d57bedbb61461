import { joinClasses } from '../../../../kit/controls/joinClasses';
import type { TreeSource } from '../../model/groupTree';
import { SourceCell, type SourceCellProps } from '../SourceCell';
import './signalCell.css';

export interface SignalCellProps extends Omit<SourceCellProps, 'className'> {
  node: TreeSource;
  /** Its crops stand below it. */
  hasCropChildren: boolean;
}

/** A source or crop in the tree. */
export function SignalCell({ node, hasCropChildren, ...cell }: SignalCellProps) {
  return (
    <>
      {node.cropTreeMeta && <CropConnectorLines cropIndex={node.cropTreeMeta.cropIndex} />}
      <SourceCell {...cell} className={joinClasses('signal-cell', hasCropChildren && 'signal-cell--with-crops')} />
    </>
  );
}

/** Leads from a source down to one of its crops. */
function CropConnectorLines({ cropIndex }: { cropIndex: number }) {
  return (
    <>
      <i className="crop-line-down" data-first={cropIndex === 0} aria-hidden="true" />
      <i className="crop-line-across" aria-hidden="true" />
    </>
  );
}
