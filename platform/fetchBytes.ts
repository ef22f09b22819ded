export async function fetchBytes(address: string): Promise<Uint8Array<ArrayBuffer>> {
  const reply = await fetch(address);
  if (!reply.ok) throw new Error(`the file answers with status ${reply.status}`);
  return new Uint8Array(await reply.arrayBuffer());
}
