#!/usr/bin/python3
"""Uses the installed program as its user does, with mouse and keys: downloads one item from a
server on loopback, opens and closes every window of the menu, and ends the program.

    xvfb-run -a -s "-screen 0 1366x900x24" tests/installed/use_program.py BUILD_FOLDER

Needs openbox, wmctrl and xdotool."""

import http.server
import os
import struct
import subprocess
import sys
import tempfile
import threading
import time
import zlib
from pathlib import Path

PATIENCE = 90  # seconds, for each step

# In the main window as it opens the first time.
LINK_BOX = (500, 380)
DOWNLOAD_BUTTON = (960, 648)

PAGE = """<title>珍珠耳环-批发户-PFHOO</title>
<ul class="zoomlist-ul"><a rel="zoomImage: 'SERVER/front.png'"><a rel="zoomImage: 'SERVER/back.png'"></ul>
<div class="detail-style"><img src="SERVER/gold.png"><i class="detail-style-size">金色</i></div><script></script>
<div class="basic-img"><img src="SERVER/size.png"></div>"""
SAVED = {"主图/1.png": "/front.png", "主图/2.png": "/back.png", "属性图/金色.jpg": "/gold.png",
         "细节图/001.png": "/size.png"}

# The menu's key and the entry's place among those that are not grey. The tools are not listed:
# their menu is gone through from top to bottom.
OTHER_WINDOWS = {"先登录再下图": ("f", 2), "高级设置": ("s", 1), "水印设置": ("s", 2),
                 "评论设置": ("s", 3), "关闭选项": ("s", 5), "关于": ("h", 1), "误报说明": ("h", 2),
                 "支持哪些平台": ("h", 3)}
END_PROGRAM = ("f", 4)


def picture(path):
    """A PNG file whose colour tells its address."""
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    side = 400
    row = b"\0" + struct.pack(">I", zlib.crc32(path.encode()))[:3] * side
    return (b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", side, side, 8, 2, 0, 0, 0))
            + chunk(b"IDAT", zlib.compress(row * side)) + chunk(b"IEND", b""))


class Shop(http.server.BaseHTTPRequestHandler):
    def do_GET(self):
        page = PAGE.replace("SERVER", "http://" + self.headers["Host"]).encode()
        body = picture(self.path) if self.path.endswith(".png") else page
        self.send_response(200)
        self.send_header("Content-Length", len(body))
        self.end_headers()
        self.wfile.write(body)

    def log_message(self, *_):
        pass


def run(*words):
    return subprocess.run([str(word) for word in words], capture_output=True, text=True).stdout


def wait_for(what, look):
    end = time.monotonic() + PATIENCE
    while not (found := look()):
        if time.monotonic() > end:
            sys.exit(f"Waited in vain for {what}. Windows: {windows()}")
        time.sleep(0.1)
    return found


def windows():
    """The captions of all windows on the screen, by their numbers."""
    lines = [line.split(None, 3) for line in run("wmctrl", "-l").splitlines()]
    return {int(line[0], 16): "".join(line[3:]) for line in lines}


def bring_forward(window):
    def in_front():
        run("xdotool", "windowactivate", window)
        return run("xdotool", "getwindowfocus").strip() == str(window)
    wait_for("a window to come forward", in_front)


def click(window, place):
    run("xdotool", "mousemove", "--window", window, *place, "click", 1)


def choose(main, menu, place):
    bring_forward(main)
    run("xdotool", "key", "--delay", 30, "alt+" + menu, *["Down"] * (place - 1), "Return")


def download_an_item(main, save_folder):
    shop = http.server.ThreadingHTTPServer(("127.0.0.1", 0), Shop)
    threading.Thread(target=shop.serve_forever, daemon=True).start()
    bring_forward(main)
    click(main, LINK_BOX)
    run("xdotool", "type", f"http://127.0.0.1:{shop.server_port}/www.pfhoo.com/s/7.html")
    click(main, DOWNLOAD_BUTTON)
    item = wait_for("the item", lambda: next(save_folder.glob("*/7_Vantorel_珍珠耳环"), None))
    for name, source in SAVED.items():
        wait_for(name, (item / name).exists)
        if (item / name).read_bytes() != picture(source):
            sys.exit(f"{name} is not {source}")
    print("downloaded:", item.name)


def open_and_close(main, menu, place):
    """Gives the caption of the window that the entry opens."""
    def others():
        return {number: caption for number, caption in windows().items() if number != main}

    def closed():
        for number in others():  # with what the window has opened by itself, as a login
            run("wmctrl", "-ic", number)
        return list(windows()) == [main]

    choose(main, menu, place)
    caption = next(iter(wait_for(f"the window of entry {place} of menu {menu}", others).values()))
    wait_for(f"{caption} to close", closed)
    print("opened and closed:", caption)
    return caption


def open_every_window(main):
    for menu, place in OTHER_WINDOWS.values():
        open_and_close(main, menu, place)
    first = open_and_close(main, "t", 1)
    # Behind the last entry comes the first again.
    if first not in (open_and_close(main, "t", place) for place in range(2, 50)):
        sys.exit("The menu of tools has no end")


def use(build_folder, home):
    folder = home / "Vantorel"
    subprocess.run(["cmake", "--install", build_folder, "--prefix", folder], check=True)
    environment = {name: value for name, value in os.environ.items() if not name.startswith("XDG_")}
    environment.update(HOME=str(home), QT_QPA_PLATFORM="xcb",
                       # Login windows must not reach their sites.
                       QTWEBENGINE_CHROMIUM_FLAGS="--proxy-server=127.0.0.1:1")
    manager = subprocess.Popen(["openbox"], env=environment, stderr=subprocess.DEVNULL)
    wait_for("the window manager", lambda: run("wmctrl", "-m"))
    program = subprocess.Popen([folder / "Vantorel"], cwd=folder, env=environment)
    try:
        main = next(iter(wait_for("the main window", windows)))
        download_an_item(main, folder)
        open_every_window(main)
        choose(main, *END_PROGRAM)
        if program.wait(PATIENCE) != 0:
            sys.exit(f"The program ended with {program.returncode}")
        print("ended")
    finally:
        for process in program, manager:
            process.kill()
            process.wait()


if __name__ == "__main__":
    os.environ["LC_ALL"] = "C.UTF-8"
    with tempfile.TemporaryDirectory(ignore_cleanup_errors=True) as temporary:
        use(sys.argv[1], Path(temporary))
