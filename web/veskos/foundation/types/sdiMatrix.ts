import type { SDI_MATRIX_GROUP, SDI_MATRIX_OUTPUT } from '../../api/contract/records/interfaceShapes';
import type { Of } from '../../api/contract/records/shape';

/** A source for an SDI output of the matrix. The id is that of an interface, a screen or a picture. */
export type SdiMatrixSource = SdiMatrixSourceGroup['sourceInfo'][number];
export type SdiMatrixSourceGroup = Of<typeof SDI_MATRIX_GROUP>;
export type SdiMatrixOutput = Of<typeof SDI_MATRIX_OUTPUT>;
