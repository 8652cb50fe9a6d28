/** Runs a script of another service. One that could not be fetched leaves nothing behind. */
export async function loadScript(document: Document, address: string): Promise<void> {
  const script = document.createElement('script');
  script.src = address;
  await new Promise<unknown>((resolve, reject) => {
    script.onload = resolve;
    script.onerror = () => {
      script.remove();
      reject(new Error(`not loaded: ${address.split('?')[0]}`));
    };
    document.head.append(script);
  });
}
