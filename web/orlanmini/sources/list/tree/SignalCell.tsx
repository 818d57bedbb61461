import type { TreeSource } from '../../model/groupTree';
import { SourceCell, type SourceCellProps } from '../SourceCell';
import './signalCell.css';

/** A source or crop in the tree. */
export function SignalCell({ node, ...cell }: Omit<SourceCellProps, 'className'> & { node: TreeSource }) {
  return (
    <>
      {node.cropTreeMeta && <CropConnectorLines cropIndex={node.cropTreeMeta.cropIndex} />}
      <SourceCell {...cell} className="signal-cell" />
    </>
  );
}

/** The line from a source down to one of its crops. */
function CropConnectorLines({ cropIndex }: { cropIndex: number }) {
  return (
    <>
      <i className="crop-line-down" data-first={cropIndex === 0} aria-hidden="true" />
      <i className="crop-line-across" aria-hidden="true" />
    </>
  );
}
