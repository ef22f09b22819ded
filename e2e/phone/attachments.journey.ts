import { CACHE } from './device/samples';
import { expect, test } from './fixtures';
import type { Phone } from './Phone';

async function signOut(phone: Phone) {
  phone.openAddress('/me');
  await phone.press('Log Out');
  await phone.see('Are you sure you want to log out?');
  await phone.press('Log Out');
  await phone.see('Get Started');
}

test('a photo and a report are uploaded from disk, sent and opened again', async ({ startPhone, service }) => {
  const phone = startPhone();
  const attach = async (option: string) => {
    await phone.press('添加附件');
    await phone.press(option);
  };
  const uploaded = async (count: number) => {
    await expect.poll(() => service.received('POST /bot/api/attachments')).toHaveLength(count);
    await phone.seeNo(/^\d+%$/);
  };

  await attach('Camera');
  await uploaded(1);
  await phone.press('移除图片');
  await phone.seeNo('查看图片');

  // The second try reads a copy, which is gone afterwards.
  await service.next({ match: 'PUT /attach/*', status: 500 });
  await attach('Photos');
  await uploaded(2);
  expect([...phone.device.files.keys()].filter((file) => file.includes('velta-oss-'))).toEqual([]);
  await phone.press('查看图片');
  await phone.see('图片预览');
  await phone.back();
  await phone.seeNo('图片预览');

  await attach('File');
  await uploaded(3);
  await phone.type('chat-input', 'What do these say?');
  await phone.press('Send');
  await phone.see('Like');
  expect(await service.received('POST /bot/api/chats')).toMatchObject([
    { body: { attachments: [{ attachmentId: 'att-2' }, { attachmentId: 'att-3' }] } },
  ]);

  await phone.press('预览 report.pdf');
  await expect
    .poll(() => phone.calls('ExpoIntentLauncher.startActivity'))
    .toMatchObject([
      [
        'android.intent.action.VIEW',
        {
          data: expect.stringMatching(/^content:.*attach-preview-\d+-report\.pdf$/),
          type: 'application/pdf',
          flags: 1,
        },
      ],
    ]);

  await signOut(phone);
  expect([...phone.device.files.keys()]).toEqual([]);
});

test('picture and text come back when Android has ended the app behind the camera', async ({ startPhone, service }) => {
  // The system's question stands for the camera: both cover the app.
  const phone = startPhone({ permissions: { camera: 'undecided' }, answers: { camera: new Promise(() => {}) } });
  await phone.type('chat-input', 'What is this?');
  await phone.press('添加附件');
  await phone.press('Camera');
  await phone.until('the question', () => phone.calls('Dialog.camera').length > 0);

  const restarted = startPhone({ ...phone.endApp(), hasLostPicture: true });
  await restarted.see('查看图片');
  await expect.poll(() => service.received('POST /bot/api/attachments')).toHaveLength(1);
  await restarted.seeNo(/^\d+%$/);
  await restarted.press('Send');
  await restarted.see('Like');
  expect(await service.received('POST /bot/api/chats')).toMatchObject([
    { body: { message: 'What is this?', attachments: [{ attachmentId: 'att-1' }] } },
  ]);
  expect(JSON.stringify(restarted.device.settings.stored)).not.toContain('What is this?"}');
});

test('a picture for the profile, behind which Android has ended the app, goes with no question', async ({
  startPhone,
  service,
}) => {
  const phone = startPhone({ hasLostPicture: true });
  await phone.until('the lost picture', () => phone.calls('ExponentImagePicker.getPendingResultAsync').length > 0);
  await phone.type('chat-input', 'How is the market?');
  await phone.press('Send');
  await phone.see('Like');
  expect(await service.received('POST /bot/api/attachments')).toEqual([]);
});

test('a sign-out removes what an earlier run has left, and nothing else', async ({ startPhone }) => {
  const phone = startPhone();
  const { files } = phone.device;
  const others = [`${CACHE}icons.ttf`, `${CACHE}WebView/page`, CACHE.replace('cache', 'files') + 'ImagePicker/own.png'];
  const copies = ['ImagePicker/1.jpeg', 'image_cache/v2/12/1.cnt', 'attach-preview-1-report.pdf', 'velta-oss-1-a'];
  for (const file of [...others, ...copies.map((name) => CACHE + name)]) files.set(file, Buffer.from('x'));
  await phone.see('Menu');
  await signOut(phone);
  expect([...files.keys()]).toEqual(others);
  expect(phone.calls('ExpoImage.clearDiskCache')).toHaveLength(1);
});
