import { useState } from 'react';
import { AddressRow, InputIp, type InputIpProps } from '../../controls/ipInput';
import { SIZES } from '../choices';
import { Shelf, Specimen } from '../Specimen';

const ADDRESSES: Record<string, InputIpProps> = {
  address: { value: '192.168.1.20' },
  mask: { value: '255.255.255.0', ipType: 'subnet', after: '/24' },
  'no address': { ipType: 'gateway' },
  'address, off': { value: '10.0.0.1', disabled: true },
  ...Object.fromEntries(SIZES.map((size) => [`${size} address`, { size, value: '239.1.1.10' }])),
};

export default function IpInputs() {
  return (
    <Shelf title="IP address">
      {Object.entries(ADDRESSES).map(([label, props]) => (
        <OwnedAddress key={label} label={label} {...props} />
      ))}
      <Specimen label="in a form" widthPx={360}>
        <AddressRow label="IP address" value="10.0..1" requiredText="Required" error="Incorrect IP address" />
      </Specimen>
    </Shelf>
  );
}

function OwnedAddress({ label, ...props }: InputIpProps & { label: string }) {
  const [value, setValue] = useState(props.value);
  return (
    <Specimen label={label} widthPx={240}>
      <InputIp {...props} aria-label={label} value={value} onChange={setValue} />
      <output>{value}</output>
    </Specimen>
  );
}
