export { AddressRow, type AddressRowProps } from './AddressRow';
export { InputIp, type InputIpHandle, type InputIpProps } from './InputIp';
export { IP_ADDRESS, IpType } from './octets';
