import { Redirect } from 'expo-router';

export default function UnknownAddress() {
  return <Redirect href="/" />;
}
