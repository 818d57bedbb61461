import type { SdiMatrixSourceType } from '../enums/interface';

/** A source for an SDI output of the matrix. The id is that of an interface, a screen or a picture. */
export interface SdiMatrixSource {
  sourceId: number;
  sourceType: SdiMatrixSourceType;
  sourceName: string;
}

/** A group of sources of one kind. A group without entries is itself a source. */
export interface SdiMatrixSourceGroup extends SdiMatrixSource {
  sourceInfo: SdiMatrixSource[];
}

/** The source of one output. */
export interface SdiMatrixOutput extends Pick<SdiMatrixSource, 'sourceId' | 'sourceType'> {
  interfaceId: number;
}
