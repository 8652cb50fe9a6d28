/** The browser's downloads stand in for the phone's viewer. */
playPhone((bridge) => {
  /** `openedFiles` keeps each file's path, type and bytes, as Base64. */
  bridge.defaults({ openedFiles: [], hasFileViewer: true });

  bridge.play('FileOpener', {
    async open({ filePath, contentType }) {
      if (!bridge.phone.hasFileViewer) bridge.fail('Activity not found', '8');
      const { data } = await window.Capacitor.Plugins.Filesystem.readFile({ path: filePath });
      bridge.phone.openedFiles.push({ filePath, contentType, data });
      const link = { href: `data:${contentType};base64,${data}`, download: filePath.split('/').pop() };
      Object.assign(document.createElement('a'), link).click();
    },
  });
});
